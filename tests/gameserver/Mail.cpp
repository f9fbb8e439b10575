#include "gameserver/Mail.h"
#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include <span>

namespace {
constexpr int DAY = 86400; // seconds
enum ClaimRefusal : uint8_t { BAG_FULL = 1, ALREADY_CLAIMED, MAIL_NOT_FOUND = 4 };

// The mails of a new player: several pages, one text that is longer than its page, and one mail with all kinds of
// attachments.
std::vector<OpenedMail> firstMails()
{
	const DATA_REWARD_ITEM coins{RewardType::eCoin, 500}, gold{RewardType::eGold, 5}, stamina{RewardType::ePs, 20};
	const DATA_REWARD_ITEM jade{RewardType::eGoods, 1, 82010201}, ring{RewardType::eGoods, 1, 81700101};
	const DATA_REWARD_ITEM shards{RewardType::eGoods, 2, 80400303};

	std::vector<OpenedMail> mails = {
		{.sender_name = "system",
		 .timestamp = 30 * DAY,
		 .title = "灯亮了，戏开场",
		 .content = "侠士，皮影的幕布已经为你拉起。\n随信送上铜钱与元宝，愿你一路顺遂。",
		 .attachment = {coins, gold}},
		{.sender_name = "system",
		 .timestamp = 7 * DAY,
		 .title = "军营补给",
		 .content = "长路漫漫，先填饱肚子。",
		 .attachment = {stamina, coins, gold, jade, ring, shards}},
		{.sender_name = "老班主",
		 .timestamp = 3 * DAY,
		 .title = "台前幕后",
		 .content =
			 "孩子：\n见字如面。你走的那晚，我把灯芯又剪短了一截，幕布上的山影便淡了三分，像是替你送行。\n"
			 "我十二岁学刻皮子，师父只教过我一句话：刀不转，皮转。人在江湖也是这样，路不必急着拐，心先转过去就好。\n"
			 "箱子底下压着你小时候刻坏的那匹马，三条腿，跑得倒比谁都精神。我一直没舍得扔。\n"
			 "若是累了，就找个有灯的地方坐一坐。有灯的地方就有戏，有戏的地方就有咱们的人。\n"
			 "一点灯火，千军万马。手要稳，心要热。\n勿念。"},
		{.sender_name = "system",
		 .timestamp = 1000,
		 .title = "城门告示",
		 .content = "山贼近日出没于黑风岭，行旅结伴而行。"},
		{.sender_name = "柳掌柜",
		 .timestamp = 2 * DAY,
		 .title = "酒钱",
		 .content = "上回的酒钱不必还了，算我请。",
		 .attachment = {coins}},
	};
	for(const char *place : {"黑风岭", "荒村", "古寺", "古道", "断魂桥", "雪岭", "雁门"})
		mails.push_back({.sender_name = "system",
						 .timestamp = DAY,
						 .title = std::string(place) + "的悬赏",
						 .content = "赏金先付。哪天路过，顺手办了就行。",
						 .attachment = {coins}});

	for(size_t i = 0; i < mails.size(); i++) {
		mails[i].id = ObjId(7000 + i);
		mails[i].attachment_status.assign(mails[i].attachment.size(), 0);
	}
	return mails;
}

int countUnclaimed(const OpenedMail &mail)
{
	return std::ranges::count(mail.attachment_status, 0);
}

UnreadMailCount makeUnreadCount(Player &player)
{
	const int unreadMails = std::ranges::count(player.data<MailBox>().mails, 0, &OpenedMail::status);
	return {int16_t(unreadMails)};
}

// The days since the last login, in seconds. Until the next login, the time left of each mail includes them.
int64_t secondsSinceLogin(const MailBox &box)
{
	const bool hasLoggedIn = box.lastLoginDay != 0;
	const int days = hasLoggedIn ? the<Days>().dayNumber() - box.lastLoginDay : 0;
	return int64_t(std::max(0, days)) * DAY; // negative days if the server ran with --day before
}

// Called at login: shortens the time left of all mails by the days since the last login. Deletes expired mails without
// attachments.
void updateExpiry(Player &player)
{
	auto &box = player.data<MailBox>();
	const int64_t elapsedSeconds = secondsSinceLogin(box);
	box.lastLoginDay = the<Days>().dayNumber();
	if(elapsedSeconds == 0)
		return;
	for(auto &mail : box.mails)
		mail.timestamp = std::max<int64_t>(0, mail.timestamp - elapsedSeconds);
	std::erase_if(box.mails, [](auto &mail) { return mail.timestamp == 0 && countUnclaimed(mail) == 0; });
}

// ---------------------------------------------------------------- reading and deleting

MailList listMails(Player &player, const RequestMails &)
{
	constexpr size_t MAX_LISTED = 200; // a message can't hold many more
	const auto &box = player.data<MailBox>();
	const auto &mails = box.mails;
	MailList list;
	// Only the newest mails. Older ones appear once these are deleted.
	for(auto &mail : std::span(mails).last(std::min(mails.size(), MAX_LISTED)))
		list.email_list.push_back({.id = mail.id,
								   .sender_id = mail.sender_id,
								   .sender_name = mail.sender_name,
								   .timestamp = int(std::max<int64_t>(0, mail.timestamp - secondsSinceLogin(box))),
								   .title = mail.title,
								   .status = mail.status,
								   .attachment_num = int16_t(mail.attachment.size()),
								   .unread_attachment_num = int16_t(countUnclaimed(mail))});
	return list;
}

std::optional<OpenedMail> openMail(Player &player, const OpenMail &request)
{
	OpenedMail *mail = player.data<MailBox>().findMail(request.id);
	if(!mail)
		return {};
	const bool isUnread = mail->status == 0;
	mail->status = 1;
	if(isUnread)
		player.push(makeUnreadCount(player));
	return *mail;
}

MailDeleted deleteMail(Player &player, const DeleteMail &request)
{
	constexpr uint8_t NOT_FOUND = 1;
	const int deletedMails =
		std::erase_if(player.data<MailBox>().mails, [&](auto &mail) { return mail.id == request.id; });
	return {deletedMails > 0 ? uint8_t(0) : NOT_FOUND};
}

MailboxCleanedUp deleteMailsWithoutGifts(Player &player, const CleanUpMailbox &)
{
	std::erase_if(player.data<MailBox>().mails, [](auto &mail) { return countUnclaimed(mail) == 0; });
	player.push(makeUnreadCount(player));
	return {};
}

// ---------------------------------------------------------------- attachments

std::vector<DATA_REWARD_ITEM> unclaimedRewards(const OpenedMail &mail)
{
	std::vector<DATA_REWARD_ITEM> rewards;
	for(size_t i = 0; i < mail.attachment.size(); i++)
		if(!mail.attachment_status[i])
			rewards.push_back(mail.attachment[i]);
	return rewards;
}

// `mail` may be invalid afterwards, as a reward can add another mail to the box.
MailGiftClaimed claimAttachments(Player &player, OpenedMail &mail)
{
	const auto rewards = unclaimedRewards(mail);
	if(!hasRoomInBag(player, rewards))
		return {BAG_FULL};
	mail.attachment_status.assign(mail.attachment.size(), 1);
	giveRewards(player, rewards);
	return {0, rewards};
}

MailGiftClaimed claimMailGift(Player &player, const ClaimMailGift &request)
{
	OpenedMail *mail = player.data<MailBox>().findMail(request.id);
	if(!mail)
		return {MAIL_NOT_FOUND};
	if(countUnclaimed(*mail) == 0)
		return {ALREADY_CLAIMED};
	return claimAttachments(player, *mail);
}

// Claims as many attachments as fit into the bag, and marks their mails as read. Refuses only if the player gets
// nothing.
AllMailGiftsClaimed claimAllMailGifts(Player &player, const ClaimAllMailGifts &)
{
	AllMailGiftsClaimed reply;
	uint8_t refusal = ALREADY_CLAIMED;
	auto &mails = player.data<MailBox>().mails;
	for(size_t i = 0; i < mails.size(); i++) { // by index, as a reward may add another mail
		const MailGiftClaimed claimed = claimAttachments(player, mails[i]);
		mergeRewards(reply.rewards, claimed.rewards);
		if(claimed.ret != 0)
			refusal = claimed.ret;
		else if(!claimed.rewards.empty())
			mails[i].status = 1;
	}
	if(reply.rewards.empty())
		reply.ret = refusal;
	player.push(makeUnreadCount(player));
	return reply;
}

const Kept keptMails("letters", [](Player &player, Archive &archive) {
	auto &box = player.data<MailBox>();
	archive(box.mails, box.lastLoginDay);
});

const Feature mail([](GameServer &server) {
	server.callOnPlayerEntered(updateExpiry);
	server.answer<RequestUnreadMailCount>(
		[](Player &player, const RequestUnreadMailCount &) { return makeUnreadCount(player); });
	server.answer<RequestMails>(listMails);
	server.answer<OpenMail>(openMail);
	server.answer<DeleteMail>(deleteMail);
	server.answer<CleanUpMailbox>(deleteMailsWithoutGifts);
	server.answer<ClaimMailGift>(claimMailGift);
	server.answer<ClaimAllMailGifts>(claimAllMailGifts);
});
}

MailBox::MailBox() : mails(firstMails()) {}

OpenedMail *MailBox::findMail(ObjId mailId)
{
	const auto mail = std::ranges::find(mails, mailId, &OpenedMail::id);
	return mail == mails.end() ? nullptr : &*mail;
}

void putIntoMailBox(Player &player, OpenedMail mail)
{
	constexpr int USUAL_DAYS = 7;
	auto &box = player.data<MailBox>();
	auto &mails = box.mails;

	ObjId lastId;
	for(auto &oldMail : mails)
		lastId = std::max(lastId, oldMail.id);
	mail.id = ObjId(lastId.value() + 1);

	if(!mail.timestamp)
		mail.timestamp = USUAL_DAYS * DAY;
	mail.timestamp += secondsSinceLogin(box);
	mail.attachment_status.assign(mail.attachment.size(), 0);
	mails.push_back(std::move(mail));
	player.push(makeUnreadCount(player));
}
