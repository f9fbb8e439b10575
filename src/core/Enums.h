#pragma once
#include "engine/Geometry.h"

// Constants that also occur in tables, messages and stored settings. So their values must never change.

// ---------------------------------------------------------------- scenes and maps

namespace SceneType {
enum Value : int {
	stTown = 1,
	stCopy = 2,
	stWorldBoss = 3,
	stArena = 4,
	stTeamDungeon = 5,
	stGuardDungeon = 6,
	stParkour = 7,
	stDemon = 8,
	stTower = 9,
	stPVP = 10,
	stGuildBoss = 11,
	stTeam3V3 = 12,
	stTrialDungeon = 13,
	stRing = 14,
	stGuildBattleQualify = 15,
	stGuildBattleFinal = 16,
	stCampWar = 17,
	stQiecuo = 18,
	stChild = 19,
	stExpedition = 20,
	stMirror = 21,
	stTaiShou = 22,
	stBasin = 23,
	stAbyss = 24,
	stMarsSelection = 25,
	stMarsPromotion = 26,
	stCsMarsSelection = 27,
	stCsMarsPromotion = 28,
	stSavageAssault = 29,
	stSimulator = 99
};
}

namespace MapMode {
enum Value : int { eNormal, eInfinite, eSeperate, eBoat };
}

namespace PointOutOfAreaType {
enum Value : int { eNonOut, eOutOfX, eOutOfY, eOutOfBoth };
}

namespace PortalType {
enum Value : int { eScenePortal, eBarrierPortal, eDungeonPortal, eNPCEscapePortal };
}

namespace AutoFindPathType {
enum Value : int { eNpc, ePosition, eScene };
}

// when a cutscene is played
namespace StoryStage {
enum Value : int {
	eBeforeFight = 0,
	eAfterFight = 1,
	eAreaStoryBegin = 11,
	eAreaStoryEnd = 20,
	eMonWaveStoryBegin = 1000,
	eMonWaveStoryEnd = 2000
};
}

// tags of the child nodes of a scene object
namespace GraphChildTag {
enum Value : int { eTag_TileMap = 1, eTag_NoFlipx = 10 };
}

namespace ResourceType {
enum Value : int { eKeyFrameAnimate = 1, eBoneAnimate = 2, eStaticImage = 3, eBattleEffect = 4 };
}

namespace ResScaleType {
enum Value : int { eNormalScale, eScaledOriginalTexture };
}

// graphics quality
namespace SceneQuality {
enum Value : int { eHigh = 1, eMedium = 2, eLow = 3 };
}

// In these types of scene the server controls the battles.
inline constexpr int BATTLE_CONTROLLED_BY_REMOTE_SCENE_TYPE_LIST[] = {
	SceneType::stTeamDungeon,	   SceneType::stWorldBoss,	   SceneType::stPVP,
	SceneType::stGuildBoss,		   SceneType::stTeam3V3,	   SceneType::stGuildBattleQualify,
	SceneType::stGuildBattleFinal, SceneType::stQiecuo,		   SceneType::stAbyss,
	SceneType::stMarsSelection,	   SceneType::stMarsPromotion, SceneType::stCsMarsSelection,
	SceneType::stCsMarsPromotion};

inline constexpr int INVALID_SCENE_ID = 0; // for objects that aren't in a scene
inline constexpr int ARENA_SCENE_ID = 5000000;
inline constexpr int DEMON_SCENE_ID = 5000001;
inline constexpr int TEAM_3V3_SCENE_ID = 5000004;
inline constexpr int RING_SCENE_ID = 5000005;
inline constexpr int CAMPWAR_SCENE_ID = 5000008;
inline constexpr int CHALLENGE_MIRROR_SCENE_ID = 5000009;
inline constexpr int CHALLENGE_BASIN_SCENE_ID = 5000010;
inline constexpr int CHALLENGE_TAISHOU_SCENE_ID = 5000011;
inline constexpr int SAVAGE_ASSAULT_SCENE_ID = 5000027;
inline constexpr int SIMULATOR_NO_MAINROLE_SCENE_ID = 5000098;
inline constexpr int SIMULATOR_SCENE_ID = 5000099;
inline constexpr int CHILD_ACTIVITY_SCENE_ID = 50040001;
inline constexpr int CREATE_ROLE_DUNGEON_ID = 41000200; // the dungeon that follows the creation of a hero
inline constexpr bool CHECK_POINT_ENABLED = true; // whether progress in dungeons and guides is reported to the server

inline constexpr int MaxBGLayerNum = 5;
inline constexpr int LoopMapGroundTag = 0;

inline constexpr Size DESIGN_RESOLUTION{960, 640}; // the size for which all screens are designed

// Depths of the layers of a scene. The backgrounds of a map take the depths from eBackgroundLayer + 1 to + 5.
namespace LayerOrder {
enum Value : int {
	eBackgroundLayer = 10,
	eMiddlegroundLayer = 18,
	eMapLayer = 19,
	eObjLayer = 30,
	eEffectLayer = 31,
	eForegroundLayer = 32,
	eGameLayer = 49,
	eFullScreenEffect = 50,
	eULMainUI = 89,
	eUISysAnnouncement = 90,
	eULTask = 91,
	eULLogin = 95,
	eULRegister = 96,
	eULCloseApp = 98,
	eUILayer = 99,
	eULFighting = 131,
	eULTimer = 132,
	eUIEffect = 133,
	eULDialog = 134,
	eULAlert = 135,
	eULTips = 136,
	eDownloadAlert = 137,
	eGuide = 140,
	eULLockLayer = 200,
	eMiniGameLayer = 201
};
}

// ---------------------------------------------------------------- objects and battle

// kinds of scene object
namespace ObjType {
enum Value : int {
	eUnknown,
	eRole,
	eMainRole,
	eMonster,
	eInBattleNPC,
	eEscapeNPC,
	eNPC,
	ePortal,
	eFlyEffect,
	eSceneObj,
	eDropItem,
	eMount,
	eAssistNPC,
	eGuildBattleStatue
};
}

namespace ObjState {
enum Value : int {
	eNone,
	eIDLE,
	eWALK,
	eATTACK,
	eSKILL,
	eHITTED,
	eFLOAT,
	eCOLLAPSE,
	eLAY,
	eRECOVER,
	eCOLLECT,
	eJUMP,
	eBullet_Run,
	eBullet_Explode,
	eNPC_Acceptable,
	eNPC_Accepted,
	eNPC_Commitable,
	eNPC_NoTask,
	eObjStateNum
};
}

namespace ObjOrientation {
enum Value : int { eOrientNone, eUp, eDown, eLeft, eLeftUp, eLeftDown, eRight, eRightUp, eRightDown, eSlop };
}

namespace eAnimationID {
enum Value : int {
	eAnim_bruise,
	eAnim_climb2,
	eAnim_climb3,
	eAnim_jump,
	eAnim_run,
	eAnim_stand,
	eAnim_sf,
	eAnim_physical_1,
	eAnim_physical_2,
	eAnim_physical_3,
	eAnim_physical_4,
	eAnim_physical_5,
	eAnim_ycphysical,
	eAnim_physical_10,
	eAnim_physical_20,
	eAnim_physical_30,
	eAnim_physical_40,
	eAnim_physical_50,
	eAnim_fell,
	eAnim_dead,
	eAnim_effect,
	animateNum
};
}

namespace MonsterType {
enum Value : int { eTypeError, eNormal, eDashing, eBoss, eNonLiving, eDashingOnce, ePassBy };
}

namespace MonsterState {
enum Value : int { eNonState, ePending, ePatrol };
}

// how a monster enters the scene when it spawns
namespace MonsterInitState {
enum Value : int {
	eNormal = 0,
	eInactive = 1,
	eOutOfView = 2,
	eAttackingNPC = 3,
	eOutOfViewWalkIn = 4,
	eStand = 5,
	eShowUp = 6,
	eWalkToMainRole = 7,
	eFallIn = 8,
	eJumpFromUpsideArea = 9
};
}

namespace MonDashDir {
enum Value : int { eDashToLeft = 0, eDashToRight = 1 };
}

// column indices in a drop row
namespace MonDropItemIndex {
enum Value : int { eType = 1, eId = 2, eNum = 3, eProb = 4 };
}

namespace Career {
enum Value : int { eSpear = 1, eSword = 2, eFefan = 3 };
}

namespace GenderType {
enum Value : int { Unknown, Male, Female };
}

namespace HitType {
enum Value : int { eNormal, eDodge, eCrit, eBlock, eBackAtk };
}

namespace BulletType {
enum Value : int { FlyBullet, PenetrateBullet, DropBullet, DropTargetBullet, ShiftTrackBullet, AutoTrackBullet };
}

namespace SkillType {
enum Value : int { eNone, eNormalAttack, eSkillAttack };
}

// what a step of a skill does
namespace SkillEffectType {
enum Value : int {
	aNone = 0,
	aNGAttack = 1,
	aWGAttack = 2,
	aUpturn = 3,
	aPull = 4,
	aKnockDown = 5,
	aSprint = 6,
	aRecoil = 7,
	aSelfOutOfControl = 8,
	aTargetOutOfControl = 9,
	aSelfMove = 10,
	aTargetMove = 11,
	aPushTarget = 12,
	aSetBulletSize = 13,
	aSetBulletHSpeed = 14,
	aSetBulletVSpeed = 15,
	aBeginBulletEffect = 16,
	aLaunchBullet = 17,
	aSpaceMove = 18,
	aFloatPause = 19,
	aSetBulletOffset = 20,
	aSetLayTime = 21,
	aSetReFloatRange = 22,
	aReFloat = 23,
	aSuperBody = 24,
	aSetBulletFloatRange = 25,
	aSetHurtActionIdx = 26,
	aStoreAsQTEBullet = 27,
	aDamageAllEnemies = 28,
	aAssistNPCSummon = 40,
	aMonsterSummon = 41,
	aTargetSupply = 42,
	aRangeSupply = 43,
	aTargetResume = 44,
	aSelfSupply = 45,
	aLockSkillCd = 46,
	aUnLockSkillCd = 47,
	aSelfLockMove = 48,
	aHurtSelf = 49,
	aCallNew = 50,
	aInvicibility = 51,
	aUseSpell = 52,
	aShake = 60,
	aScale = 61,
	aSound = 62,
	aMaleSound = 63,
	aFemaleSound = 64,
	aTargetEffect = 65,
	aSelfEffect = 66,
	aEnvirEffect = 67,
	aSetHitSound = 68,
	aSetHitShake = 69,
	aCareerSound = 70,
	aBuffStart = 80,
	aQuickClickSkillQTE = 90,
	aCancelQTEBullet = 91,
	aAddDialogue = 92,
	aCancelAllBullet = 93
};
}

namespace SkillQTEEffectType {
enum Value : int { eCoexist = 1, eReplace = 2 };
}

namespace SkillSpaceMoveType {
enum Value : int { eOffsetToSelf = 0, eOffsetToTarget = 1 };
}

// protection of a fighter who has just stood up
namespace ObjStandUpCfg {
enum Value : int { eNone = 0, eSuperBody = 1, eInvulnerable = 2 };
}

// where an attack rectangle lies, relative to the attacker
namespace ObjCalcAtkRectOption {
enum Value : int { eMiddle = 1, eReverse = 2 };
}

// Colours of the rectangles that show attacks and hits for debugging. Opacities are from 0 to 1.
struct RectColors {
	Rgb fill;
	double fillOpacity;
	Rgb border;
	double borderOpacity;
};
namespace RectColorDef {
inline constexpr RectColors MainRoleAtkRect{{255, 0, 0}, 0.2, {0, 0, 255}, 0.5};
inline constexpr RectColors MonsterAtkRect{{255, 0, 0}, 0.2, {0, 255, 0}, 0.5};
inline constexpr RectColors BulletAtkRect{{255, 0, 0}, 0.2, {0, 255, 255}, 0.5};
inline constexpr RectColors BeAtkRect{{255, 255, 0}, 0.1, {255, 0, 0}, 0.3};
}

// events in a fight, including those of the HUD's joystick and buttons
namespace EventType {
enum Value : int {
	eJoystick,
	eAttack,
	eAtkSkill1,
	eAtkSkill2,
	eAtkSkill3,
	eAtkSkill4,
	eAtkSkill5,
	eAssistSpecialSkill,
	eAtkNoInput,
	eAtkFeedbackBase,
	eAttackFB,
	eAtkSkill1FB,
	eAtkSkill2FB,
	eAtkSkill3FB,
	eAtkSkill4FB,
	eAtkSkill5FB,
	eAssistSpecialSkillFB,
	eBattleHit,
	eMainRoleDeath,
	eMonsterDeath,
	eRoleForceUpdate,
	eChangeWeapon,
	eDropWeapon,
	eEscapeNPCDeath,
	eParkourScore,
	eParkourPower,
	eParkourPowerOnHold,
	eSacredWeaponUpdate,
	eRoleBuffUpdate,
	eMainRoleAIStatus,
	eAssistDuration,
	eAssistSpecialSkillUpdate
};
}

namespace SpecialButtonId {
enum Value : int { eDefault = 0, eDropWeapon = -1 };
}

// timers of the battle HUD
namespace TimerType {
enum Value : int { eDungeon, eChangeBody, eAreaPassTime, eTower, eAssistDuration, eMonWave, eTimerTotal };
}

namespace BattleAttribute {
enum Value : int {
	hp = 1,
	force = 2,
	ext_attack = 3,
	int_attack = 4,
	total_defence = 5,
	int_defence = 6,
	hit = 7,
	dodge = 8,
	crit = 9,
	tenacity = 10,
	ap = 11,
	block = 12,
	blessing = 13,
	total_attack = 14,
	accuracy = 15,
	cursing = 16
};
}

// the two sides of a battle
namespace CampType {
enum Value : int { DEFENDER = 1, RED = 1, ATTACKER = 2, BLUE = 2 };
}

// The monster that replaces a defeated hero in team dungeons and the abyss.
inline constexpr int GHOST_MON_ID = 42021000;

// Letters in a skill's target filter. Each selects a kind or a state of targets.
namespace SkillTargetFilterType {
inline constexpr char afEnemy = 'A', afFriend = 'B', afDeath = 'C', afSponsor = 'D', afLaying = 'E', afFloating = 'F',
					  afSuperBody = 'G';
}

// Ids in the resource table.
inline constexpr int SuperBodyEffectID = 2001;
inline constexpr int RampageEffectID = 2008;
inline constexpr int AddMonEffectId = 302;
inline constexpr int MonDeathEffectId = 118;
inline constexpr int MonBossShadowEffectId = 120;
inline constexpr int ReadyFightEffectId = 103;
inline constexpr int InPortalEffectID = 304;
inline constexpr int AutoCollectResId = 505;

inline constexpr int EventTypeSacredWeapon = EventType::eAtkSkill5; // the sacred weapon's button
inline constexpr double TEAM_3V3_INVULNERABLE_DURATION = 3; // in seconds, after a respawn

struct PadButton {
	int input; // EventType
	const char *button;
};
inline constexpr PadButton SlotToGamePadButtonIds[] = {
	{EventType::eAtkSkill1, "buttonA"},		  {EventType::eAttack, "buttonB"},
	{EventType::eAtkSkill3, "buttonX"},		  {EventType::eAtkSkill2, "buttonY"},
	{EventType::eAtkSkill5, "rightShoulder"}, {EventType::eAtkSkill4, "rightTrigger"}};

// Returns the frame of an attribute's icon, or an empty text if the attribute has none.
constexpr const char *BattleAttributeRes(int attribute)
{
	switch(attribute) {
	case BattleAttribute::hp: return "common_xue.png";
	case BattleAttribute::total_defence: return "common_fangyu.png";
	case BattleAttribute::crit: return "common_baoji.png";
	case BattleAttribute::tenacity: return "common_renxing.png";
	case BattleAttribute::ap: return "common_pojia.png";
	case BattleAttribute::block: return "common_lingqiao.png";
	case BattleAttribute::total_attack: return "common_gongji.png";
	case BattleAttribute::accuracy: return "common_jing_zhun.png";
	default: return "";
	}
}

// ---------------------------------------------------------------- screens

namespace DialogType {
enum Value : int { StandAlong, Coexistent };
}

namespace DlgShowActionType {
enum Value : int { NONE = 0, DlgShowActionType_scale = 1 };
}

namespace AlertStyle {
enum Value : int { AlertStyle_OK, AlertStyle_OK_Cancel, AlertStyle_Custom };
}

// what a tooltip describes
namespace TipsType {
enum Value : int {
	eStone,
	eWeaponStoneNormal,
	eWeaponStoneUpgrade,
	eWeaponStoneUpgradeNosuit,
	eGoodsGeneral,
	eEquip,
	eFriendPopup,
	about,
	eCurrencyExp,
	eSkill,
	eMaterial,
	eFriend,
	eCustom,
	eTrailBarrier,
	eMountSkill,
	eMountEquip
};
}

// shape of an icon's frame
namespace GoodIconType {
enum Value : int { eRect, eRound, eNone };
}

// Named colours. An item's name is shown in the colour that is named like its quality. Despite its name, DARKRED is a
// yellowish green: the colour of the highest quality.
namespace Color {
inline constexpr Rgb BLACK{0, 0, 0}, WHITE{255, 255, 255}, GREEN{0, 255, 0}, BLUE{17, 172, 253}, PURPLE{210, 0, 255},
	GOLDEN{255, 228, 0}, RED{255, 0, 0}, DARKRED{120, 255, 0}, GRAY{153, 153, 153}, DARKGRAY{53, 53, 53},
	CANARY{247, 250, 196}, BROWN{230, 180, 120};
}

// ---------------------------------------------------------------- items, rewards and currencies

namespace GoodType {
enum Value : int {
	eEquipFragment = 80,
	eEquip = 81,
	eStone = 82,
	eGiftBag = 85,
	eMountEquip = 86,
	eGeneralGoods = 87,
	eMountGoods = 88,
	eSacredWeaponGoods = 89,
	eCardGoods = 90,
	eVipTrailGoods = 91
};
}

namespace GoodQuality {
enum Value : int { WHITE = 0, GREEN = 1, BLUE = 2, PURPLE = 3, GOLDEN = 4, RED = 5, DARKRED = 6 };
}

// equipment slots
namespace EquipSubtype {
enum Value : int {
	eWeapon = 1,
	eHat = 2,
	eCloth = 3,
	ePants = 4,
	eShoes = 5,
	eEarrings = 6,
	eRings = 7,
	eNecklace = 8,
	eBelt = 9
};
}

namespace MountEquipSubtype {
enum Value : int { eFlies = 1, eSaddle = 2, eStirrup = 3, eArmor = 4 };
}

// where an item is stored
namespace StorageLocation {
enum Value : int { eLocationPack = 1, eLocationEquip = 2, eMountBag = 5, eMountEquip = 6 };
}

// resources for which an alert shows where to get more
namespace LackOfResType {
enum Value : int {
	eLevel = 0,
	eGold = 1,
	eCoin = 2,
	eExperience = 5,
	ePs = 7,
	eStrategy = 8,
	eFightingSpirit = 10,
	eArenaPoint = 14,
	eRichPoint = 16,
	eMountStone = 881,
	eMountMaterial = 882
};
}

namespace RechargeType {
enum Value : int { eNormal = 0, eMonthCard = 1 };
}

inline constexpr int CHANGE_PLAYER_NAME_BASE_GOODS_ID = 91240001;
inline constexpr int CHANGE_GUILD_NAME_BASE_GOODS_ID = 91240002;
inline constexpr int DRAW_BREEZE10_GOODS_ID = 91280001; // an item that pays for ten draws in the lottery

namespace RewardType {
enum Value : int {
	eGold = 1,
	eCoin,
	eGoods,
	ePrestige,
	eExperience,
	eExp,
	ePs /* stamina */,
	eVitality,
	eSpirit,
	eFightingSpirit,
	eGuestExp,
	eGuildDonate,
	ePvpExp,
	eArenaPoint,
	e3v3Exp,
	eRichPoint,
	eShootHalberdPoint,
	eRechargePoint,
	eChangeWeapon = 31,
	eChangeBody,
	eInBattleHpUp,
	eInBattleForceUp,
	eSkillLauncher,
	eSacredWeaponLauncher
};
}
namespace CurrencyType = RewardType;

// ---------------------------------------------------------------- game functions, modes and social

// features of the game that are unlocked by a level or a task
namespace FunctionIDS {
enum Value : int {
	Pack = 2001,
	Skill = 2002,
	Weapon = 2003,
	Strengthen = 2004,
	Arena = 2005,
	Stone = 2006,
	Mount = 2007,
	AttachSoul = 2009,
	Camp = 2010,
	Hunt = 2011,
	AttForm = 2012,
	General = 2013,
	EliteDungeon = 2014,
	EatingGame = 2015,
	KillDragon = 2017,
	BattleField = 2018,
	TeamDungeon = 2019,
	GuardBarrier = 2020,
	WeaponBarrier = 2021,
	Demon = 2022,
	WorldBoss = 2023,
	Exercise = 2024,
	Chat = 2025,
	Friend = 2026,
	Email = 2027,
	Rank = 2028,
	Union = 2029,
	DailyTask = 2030,
	Adventure = 2031,
	Title = 2032,
	ChuZheng = 2033,
	WanFa = 2034,
	Target = 2035,
	Parkour = 2036,
	MountTrain = 2037,
	MountUpgrade = 2038,
	MountStrengthen = 2039,
	MountPractice = 2040,
	WeaponForge = 2041,
	StrengthenUpgradeQuality = 2042,
	StrengthenCompose = 2043,
	StrengthenInlay = 2044,
	StrengthenDecompose = 2045,
	SacredWeapon = 2046,
	Tower = 2047,
	Draw = 2048,
	Reward = 2049,
	MysticMall = 2050,
	Mall = 2051,
	DrawGolden = 2052,
	Pvp = 2053,
	LoginReward = 2054,
	EverydayTask = 2055,
	Wing = 2056,
	Team3v3 = 2057,
	StrengthenWash = 2058,
	Ring = 2059,
	TrialBarrier = 2060,
	GuildBattle = 2062,
	CampWar = 2063,
	ExpDungeon = 2064,
	Activities = 2065,
	Expedition = 2066,
	ShiningWeapon = 2067,
	Handbook = 2068,
	Task = 2069,
	TrialBarrier_PIXIE = 2070,
	TrialBarrier_WUSHEN = 2071,
	Abyss = 2072,
	MountEquip = 2073,
	Mars = 2074,
	TrialBarrier_QILIN = 2075,
	DrawGolden2 = 2076
};
}

namespace DungeonType {
enum Value : int { eSingle = 1, eElite = 2, eExp = 3 };
}

namespace DungeonEvaluation {
enum Value : int { eNotPass = 0, eThirdGrade = 1, eSecondGrade = 2, eFirstGrade = 3 };
}

// how a barrier is won
namespace BarrierPassCondition {
enum Value : int { eResist = 1, eRescue = 2, eStrike = 3, eEscort = 4, eKill = 5, eEliminate = 6 };
}

namespace TaskStatus {
enum Value : int { eAcceptable, eAccepted, eDeliverable, eDelivered, eUnacceptable };
}

namespace TaskType {
enum Value : int { eMainTask, eBranchTask };
}

namespace ChatChannelType {
enum Value : int {
	eChannelAll = 1,
	eChannelWorld = 2,
	eChannelGuild = 3,
	eChannelTeam = 4,
	eChannelPrivate = 5,
	eChannelSystem = 6
};
}

namespace ChatChannelContentType {
enum Value : int { TEXT = 1, VOICE = 2 };
}

namespace TeamSysType {
enum Value : int { team_dungeon = 1, team_3v3 = 2, team_abyss = 3 };
}

namespace InviteType {
enum Value : int { friends = 1, all = 2 };
}

namespace MatchingStateType {
enum Value : int { init = 1, waiting = 2, playing = 3 };
}

namespace Team3v3MatchingType {
enum Value : int { random = 1, team = 2 };
}

// kinds of guild technology bonus
namespace UnionTechAddType {
enum Value : int { eCoin = 1, eExp = 2, eExperience = 3, eVitality = 4 };
}

namespace GUILD_POSITION {
enum Value : int { CHIEF = 1, VICE_CHIEF = 2 };
}

namespace GUILD_BATTLE_STATE {
enum Value : int { INIT = 0, QUALIFY = 1, FINAL_PREPARE = 2, FINAL = 3, FINAL_END = 4 };
}

// tournament phases
namespace MARS_PHASE {
enum Value : int { SELECTION = 1, FINAL = 7, END = 8, CS_SELECTION = 10, CS_FINAL = 16, CS_END = 17 };
}

// state of a game server in the server list
namespace ServerState {
enum Value : int { eGreen = 0, eYellow = 1, eRed = 2, eMaintain = 3 };
}

// steps of new players that are reported to the game server, to see where players give up
namespace LogEventType {
enum Value : int {
	eEnterCreateRolePage = 1,
	eReturnFromCreateRolePage = 2,
	eRoleCreated = 3,
	eEnterCreateRoleDungeon = 4,
	eFinishMovetoEmptyArea = 5,
	eKillFirstAreaMonsters = 6,
	eKillMorvath = 7
};
}

// ---------------------------------------------------------------- packages and downloads

namespace PkgType {
enum Value : int { eFullPkg = 1, eIncrementalPkg = 2 };
}

namespace DownloadState {
enum Value : int { STATE_INIT = 1, STATE_DOWNLOADING = 2, STATE_DOWNLOADED = 3, STATE_DOWNLOAD_FAIL = 4 };
}

// For games installed as an incremental package: only skeletal animations and maps with this tag are downloaded during
// an update. Those without the tag are downloaded when the game needs them.
inline constexpr int DEFAULT_INCREMENTAL_TAG = 1;

// Skeletal animations of the sacred weapons' skills. They are downloaded when they are needed.
inline constexpr int SACRED_WEAPON_SKILL_ARMATURE_LIST[] = {30901, 30902, 30903, 30904, 30905, 30906,
															30907, 30908, 30909, 30910, 30911, 30912,
															30913, 30914, 30915, 30916, 30917};

// ---------------------------------------------------------------- time

inline constexpr int ONE_MINUTE_SECONDS = 60;
inline constexpr int ONE_HOUR_SECONDS = 3600;
inline constexpr int ONE_DAY_SECONDS = 86400;
