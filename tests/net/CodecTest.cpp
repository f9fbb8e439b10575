/*
 * Pins down the wire format: messages are encoded to frames and compared with literal bytes, or
 * decoded from whole, cut and exaggerated bodies. A frame starts with its length and its command,
 * two bytes each with the high byte first, and the length includes this header. Further tests
 * cover the limits of ids and lengths, the reuse of buffers, the printing of messages, the lookup
 * of schemas and the cipher.
 */
#include "net/Codec.h"
#include "net/Cipher.h"
#include "net/SchemaCatalogue.h"
#include "net/messages/pt_10.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_15.h"

// Provided by the address sanitizer.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void *, size_t),
														 void (*freed)(const volatile void *));

namespace {
std::string hex(const std::string &bytes)
{
	std::string text;
	for(const char byte : bytes) {
		// The cast matters where char is signed: 0xff would be widened to a negative int and
		// printed as ffffffff.
		char two[4];
		std::snprintf(two, sizeof two, "%02x", static_cast<uint8_t>(byte));
		text += two;
	}
	return text;
}

template <class M> std::string encodeFrame(const M &message)
{
	std::string buffer;
	encode(message, buffer);
	return buffer;
}

template <class M> M encodeAndDecode(const M &message)
{
	// decode gets the body without the header. The temporary string lives until the end of this
	// statement, so the view stays valid during decoding.
	return decode<M>(std::string_view(encodeFrame(message)).substr(FRAME_HEADER));
}
}

TEST(Codec, EncodedFramesMatchTheExpectedBytes)
{
	// 0008 is the length, 2af9 is command 11001, 0002 the length of the text, and 6869 is "hi".
	EXPECT_EQ(hex(encodeFrame(SendWorldChat{.content = "hi"})), "00082af900026869");
	EXPECT_EQ(hex(encodeFrame(RequestAccountHeroes{})), "00042711");
	// An optional field starts with 01 if it is present and is a single 00 if not. The id adds 8
	// bytes, hence the length 0x15 = 21 here and 0x0d = 13 without it.
	EXPECT_EQ(hex(encodeFrame(ReportWalkVelocity{.instance_id = ObjId(0), .x = -1})), "00152ee1"
																					  "010000000000000000"
																					  "ffff000000000000");
	EXPECT_EQ(hex(encodeFrame(ReportWalkVelocity{.x = 258})), "000d2ee1"
															  "00"
															  "0102000000000000");
	EXPECT_EQ(hex(encodeFrame(AccountHeroes{})), "000627110000");
	// Ids are written within 0 and 2^51 - 1: -3 becomes 0, and INT64_MAX becomes 0007ffffffffffff.
	EXPECT_EQ(
		hex(encodeFrame(StaminaGiftReceivers{.receiver_list = {ObjId(-3), ObjId(int64_t(1) << 32), ObjId(INT64_MAX)}})),
		"001e2b34"
		"0003"
		"0000000000000000"
		"0000000100000000"
		"0007ffffffffffff");
	// Skips 24 digits, which are the first 12 bytes. Hit points have the same limits as ids.
	EXPECT_EQ(hex(encodeFrame(SetFighterLife{.hp = INT64_MAX, .hp_lim = -5})).substr(24), "0007ffffffffffff"
																						  "0000000000000000");
}

TEST(Codec, NestedMessageIsDecodedUnchanged)
{
	SceneEntered entry{.scene = ObjId(40010001), .self = DATA_SCENE_SELF{300, -7}};
	// Values at the edges: 255 must not come back as -1, 70000 needs more than 16 bits, and the
	// first role lacks the optional attributes that the second one has.
	entry.roles = {{.player_id = ObjId(5), .name = "影", .career = 255, .vip = 3},
				   {.lv = -1, .battle_attr = DATA_BATTLE_ATTR{.hp = 1, .power = 70000}}};
	entry.mons = {{.mid = 9, .mon_init_config = DATA_MON_INIT_CONFIG{.state = "8"}}};
	const SceneEntered same = encodeAndDecode(entry);
	EXPECT_EQ(messageToText(same), messageToText(entry));
	EXPECT_EQ(encodeFrame(same), encodeFrame(entry));
	EXPECT_EQ(same.roles[0].career, 255);
	EXPECT_EQ(same.roles[1].battle_attr->power, 70000);
	EXPECT_FALSE(same.roles[0].battle_attr);
}

TEST(Codec, TruncatedMessageStillFillsTheFieldsItContains)
{
	const std::string whole = encodeFrame(WorldChat{.player_id = ObjId(7), .vip = 2, .name = "ab", .content = "line"});
	const auto cut = [&](size_t bytes) {
		return decode<WorldChat>(std::string_view(whole).substr(FRAME_HEADER, bytes));
	};
	// vip ends at byte 12 of the body, and the name takes 2 bytes for its length and 2 for "ab",
	// so it is complete at byte 16. A field that is cut keeps its default.
	EXPECT_EQ(cut(12).vip, 2);
	EXPECT_EQ(cut(11).vip, 0);
	EXPECT_EQ(cut(15).name, "");
	EXPECT_EQ(cut(16).name, "ab");
	EXPECT_EQ(decode<StaminaTerms>("").recover_interval, 360); // the default for a missing value
	// A count that exceeds the body must not allocate memory. An entry counts if the body contains its beginning.
	EXPECT_EQ(decode<AccountHeroes>(std::string_view("\xff\xff", 2)).roles.size(), 0u);
	// The count claims 65535 entries, but only ten bytes follow: an id and the beginning of the
	// next field. So one entry is kept.
	EXPECT_EQ(decode<AccountHeroes>(std::string_view("\xff\xff\0\0\0\0\0\0\0\1\0\7", 12)).roles.size(), 1u);
	// The result takes one byte, and surplus bytes are ignored.
	EXPECT_EQ(decode<LoggedIn>("\3 and more").ret, 3);
}

TEST(Codec, TooLargeIdIsLimitedTo51Bits)
{
	// The bytes are 2^51. Only the upper 32 bits are limited, to 0x7ffff, and the lower ones stay
	// 0: 0x7ffff * 2^32 = 2251795518717952.
	EXPECT_EQ(decode<DeleteFriend>(std::string_view("\0\10\0\0\0\0\0\0", 8)).friend_id.value(), 2251795518717952);
}

TEST(Codec, TooLongMessageIsRejectedWithoutChangingTheBuffer)
{
	std::string buffer = "kept";
	const auto refusal = [&](const auto &message) -> std::string {
		try {
			encode(message, buffer);
		} catch(const MessageTooLong &error) {
			return error.what();
		}
		return "none";
	};
	EXPECT_EQ(refusal(SendWorldChat{.content = std::string(65536, 'x')}), "CCMD11001: content is too long: 65536");
	// The text fits its 16-bit length, but with 4 bytes of header and 2 of length the frame has
	// 65541 bytes. The longest text that fits has 65529, as 65529 + 6 = 65535.
	EXPECT_EQ(refusal(SendWorldChat{.content = std::string(65535, 'x')}), "CCMD11001: the frame is too long: 65541");
	EXPECT_EQ(refusal(CampaignChapters{.chapter_infos = std::vector<DATA_CHAPTER_INFO>(65536)}),
			  "SCMD12500: chapter_infos is too long: 65536");
	EXPECT_EQ(buffer, "kept");
	EXPECT_EQ(encodeFrame(SendWorldChat{.content = std::string(65529, 'x')}).size(), MAX_FRAME);
}

TEST(Codec, IdTooLargeFor32BitsIsRejected)
{
	// Cutting the wide id to 32 bits would give 7, the id of something else, so the conversion has
	// to throw.
	const ObjId fits(INT32_MAX), wide(int64_t(1) << 32 | 7);
	EXPECT_EQ(hex(encodeFrame(FeedWeaponStone{.swallowed_list = {ShortId(fits)}})), "00123ac7"
																					"0000000000000000"
																					"00017fffffff");
	EXPECT_EQ(ObjId(encodeAndDecode(WeaponStoneFed{.swallowed_list = {ShortId(fits)}}).swallowed_list[0]), fits);
	EXPECT_THROW(ShortId{wide}, std::out_of_range);
}

TEST(Codec, EncodingIntoAReusedBufferAllocatesNoMemory)
{
	// Static, so that the hook can be a lambda without captures, and thread_local, so that other
	// threads aren't counted.
	static thread_local int allocations;
	const auto count = [](const volatile void *, size_t) { allocations++; };
	// A static variable installs the hooks once, even if the test is repeated in one process.
	static const int hooked = __sanitizer_install_malloc_and_free_hooks(count, [](const volatile void *) {});
	ASSERT_GT(hooked, 0);
	SceneEntered entry{.self = DATA_SCENE_SELF{}};
	entry.roles.resize(50, {.name = "a name that is longer than a short one", .battle_attr = DATA_BATTLE_ATTR{}});
	allocations = 0;
	std::string buffer = encodeFrame(entry);
	// Shows that the hook does count; otherwise the 0 below would prove nothing.
	EXPECT_GT(allocations, 0);
	// clear() keeps the capacity, which is what the second encoding relies on.
	buffer.clear();
	allocations = 0;
	encode(entry, buffer);
	EXPECT_EQ(allocations, 0);
}

// A published test vector for RC4, encrypted in two parts.
TEST(Cipher, EncryptionContinuesAcrossCalls)
{
	// The second call must go on in the key stream where the first one stopped, so both parts
	// together equal "Plaintext" encrypted at once.
	Cipher cipher("Key");
	std::string first = "Plai", second = "ntext";
	cipher.encryptOrDecrypt(first);
	cipher.encryptOrDecrypt(second);
	EXPECT_EQ(hex(first + second), "bbf316e8d940af0ad3");
}

TEST(Codec, PrintsNamedFieldsButNoPasswords)
{
	EXPECT_EQ(messageToText(WalkStopped{.instance_id = ObjId(4), .x = -1}),
			  "SCMD12008{.instance_id = 4, .x = -1, .y = 0}");
	// Quotes are escaped, and the line break is printed as the octal \012.
	EXPECT_EQ(messageToText(FriendRequestsSent{.ret_info = {{.ret = 1, .invitee = "a\"\n"}}}),
			  "SCMD11029{.ret_info = {{.ret = 1, .invitee = \"a\\\"\\012\"}}}");
	EXPECT_EQ(messageToText(LogIn{.account = "me", .pass = "secret"}).find("secret"), std::string::npos);
}

TEST(Codec, CatalogueFindsMessagesByNumberAndDirection)
{
	// A request and its reply can share a number, so the direction decides which schema is found.
	const SchemaCatalogue catalogue;
	EXPECT_EQ(catalogue.findClientSchema(58011)->name, "CCMD58011");
	EXPECT_EQ(catalogue.findServerSchema(58011)->name, "SCMD58011");
	EXPECT_EQ(catalogue.findServerSchema(10003), nullptr);
	const auto made = catalogue.findServerSchema(13000)->make();
	EXPECT_EQ(messageToText(*catalogue.findServerSchema(13000), made.get()), messageToText(OwnHero{}));
}
