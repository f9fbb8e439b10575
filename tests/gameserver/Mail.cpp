#include "gameserver/Mail.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include <span>

namespace {
constexpr int DAY = 86400;
constexpr size_t MAX_LISTED = 200; // mails in the list; a message can't hold many more
enum Refusal : uint8_t { BAG_FULL = 1, NOTHING_LEFT, NO_MAIL = 4 };

// The mails of a new player: several pages, one text that is longer than its page, and one mail with all kinds of
// attachments.
std::vector<OpenedMail> firstMails()
{
	const DATA_REWARD_ITEM coins{.type = 2, .num = 500}, gold{.type = 1, .num = 5}, stamina{.type = 7, .num = 20},
		jade{.type = 3, .num = 1, .goods_id = 82010201}, ring{.type = 3, .num = 1, .goods_id = 81700101},
		shards{.type = 3, .num = 2, .goods_id = 80400303};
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
			 "箱子底下压着你小时候刻坏的那只马，三条腿，跑得倒比谁都精神。我一直没舍得扔。\n"
			 "若是累了，就找个有灯的地方坐一坐。有灯的地方就有戏，有戏的地方就有咱们的人。\n"
			 "一点灯火，千军万马。手要稳，心要热。\n勿念。"},
		{.sender_name = "system",
		 .timestamp = 1000,
		 .title = "城门告示",
		 .content = "山贼近日出没于松岭，行旅结伴而行。"},
		{.sender_name = "柳掌柜",
		 .timestamp = 2 * DAY,
		 .title = "酒钱",
		 .content = "上回的酒钱不必还了，算我请。",
		 .attachment = {coins}},
	};
	for(const char *place : {"松岭", "白水渡", "旧戏台", "烽火台", "青石巷", "落雁滩", "听雨楼"})
		mails.push_back({.sender_name = "system",
						 .timestamp = DAY,
						 .title = std::string(place) + "的悬赏",
						 .content = "多谢侠士出手相助，赏金在此。",
						 .attachment = {coins}});
	for(size_t i = 0; i < mails.size(); i++) {
		mails[i].id = ObjId(7000 + i);
		mails[i].attachment_status.assign(mails[i].attachment.size(), 0);
	}
	return mails;
}

int unclaimedAttachments(const OpenedMail &mail)
{
	return std::count(mail.attachment_status.begin(), mail.attachment_status.end(), 0);
}

std::vector<DATA_REWARD_ITEM> unclaimedRewards(const OpenedMail &mail)
{
	std::vector<DATA_REWARD_ITEM> rewards;
	for(size_t i = 0; i < mail.attachment.size(); i++)
		if(!mail.attachment_status[i])
			rewards.push_back(mail.attachment[i]);
	return rewards;
}

MailGiftClaimed claimAttachments(Player &player, OpenedMail &mail)
{
	const auto rewards = unclaimedRewards(mail);
	if(!hasRoomInBag(player, rewards))
		return {BAG_FULL};
	mail.attachment_status.assign(mail.attachment.size(), 1);
	giveRewards(player, rewards);
	return {0, rewards};
}

UnreadMailCount makeUnreadCount(Player &player)
{
	const auto &mails = player.data<MailBox>().mails;
	return {static_cast<int16_t>(std::count_if(mails.begin(), mails.end(), [](auto &it) { return !it.status; }))};
}

// Called at login: shortens the time left of all mails by the days since the last login. Deletes expired mails, unless
// they still have attachments.
void updateExpiry(Player &player)
{
	auto &box = player.data<MailBox>();
	const int today = the<Days>().dayNumber(), lastDay = std::exchange(box.lastLoginDay, today);
	if(!lastDay || lastDay >= today) // later if the server ran with --day before
		return;
	for(auto &it : box.mails)
		it.timestamp = std::max<int64_t>(0, it.timestamp - int64_t(today - lastDay) * DAY);
	std::erase_if(box.mails, [](auto &it) { return !it.timestamp && !unclaimedAttachments(it); });
}

const Kept letters("letters", [](Player &player, Archive &chest) {
	auto &box = player.data<MailBox>();
	chest(box.mails, box.lastLoginDay);
});

const Feature mail([](GameServer &server) {
	server.callOnPlayerEntered(updateExpiry);
	server.answer<RequestUnreadMailCount>(
		[](Player &player, const RequestUnreadMailCount &) { return makeUnreadCount(player); });
	server.answer<RequestMails>([](Player &player, const RequestMails &) {
		MailList list;
		const auto &mails = player.data<MailBox>().mails;
		// Only the newest mails. Older ones appear once these are deleted.
		for(auto &it : std::span(mails).last(std::min(mails.size(), MAX_LISTED)))
			list.email_list.push_back({.id = it.id,
									   .sender_id = it.sender_id,
									   .sender_name = it.sender_name,
									   .timestamp = it.timestamp,
									   .title = it.title,
									   .status = it.status,
									   .attachment_num = static_cast<int16_t>(it.attachment.size()),
									   .unread_attachment_num = static_cast<int16_t>(unclaimedAttachments(it))});
		return list;
	});
	server.answer<OpenMail>([](Player &player, const OpenMail &asked) -> std::optional<OpenedMail> {
		OpenedMail *it = player.data<MailBox>().findMail(asked.id);
		if(!it)
			return {};
		if(!std::exchange(it->status, 1))
			player.push(makeUnreadCount(player));
		return *it;
	});
	server.answer<ClaimMailGift>([](Player &player, const ClaimMailGift &asked) {
		OpenedMail *it = player.data<MailBox>().findMail(asked.id);
		if(!it || !unclaimedAttachments(*it))
			return MailGiftClaimed{it ? NOTHING_LEFT : NO_MAIL};
		return claimAttachments(player, *it);
	});
	server.answer<DeleteMail>([](Player &player, const DeleteMail &asked) {
		return MailDeleted{static_cast<uint8_t>(
			std::erase_if(player.data<MailBox>().mails, [&](auto &it) { return it.id == asked.id; }) == 0)};
	});
	server.answer<ClaimAllMailGifts>([](Player &player, const ClaimAllMailGifts &) {
		AllMailGiftsClaimed reply{NOTHING_LEFT};
		auto &mails = player.data<MailBox>().mails;
		for(size_t i = 0; i < mails.size(); i++) { // by index, as a reward may add another mail
			const MailGiftClaimed taken = claimAttachments(player, mails[i]);
			mergeRewards(reply.rewards, taken.rewards);
			if(!reply.rewards.empty())
				reply.ret = 0;
			else if(taken.ret)
				reply.ret = taken.ret;
		}
		return reply;
	});
	server.answer<CleanUpMailbox>([](Player &player, const CleanUpMailbox &) {
		std::erase_if(player.data<MailBox>().mails, [](auto &it) { return unclaimedAttachments(it) == 0; });
		player.push(makeUnreadCount(player));
		return MailboxCleanedUp{};
	});
});
}

MailBox::MailBox() : mails(firstMails()) {}

OpenedMail *MailBox::findMail(ObjId mailId)
{
	const auto it = std::find_if(mails.begin(), mails.end(), [&](auto &mail) { return mail.id == mailId; });
	return it == mails.end() ? nullptr : &*it;
}

void putIntoMailBox(Player &player, OpenedMail mail)
{
	auto &mails = player.data<MailBox>().mails;
	ObjId last;
	for(auto &it : mails)
		last = std::max(last, it.id);
	mail.id = ObjId(last.value() + 1);
	if(!mail.timestamp)
		mail.timestamp = 7 * DAY;
	mail.attachment_status.assign(mail.attachment.size(), 0);
	mails.push_back(std::move(mail));
	player.push(makeUnreadCount(player));
}
