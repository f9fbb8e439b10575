#include "gameserver/OperatorSite.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "core/Texts.h"
#include "core/WallClock.h"
#include "engine/Runtime.h"
#include "gameserver/Kept.h"

namespace {
constexpr const char *NAMES[] = {"灯影城", "黑风关", "无灯古寺", "断魂桥", "千灯阵",
								 "点将台", "清风渡", "悦来镇",	 "虎圈",   "箭楼雨"};
constexpr int SERVERS = 40, NEWEST = 39;
constexpr int STATES[] = {ServerState::eGreen, ServerState::eYellow, ServerState::eGreen, ServerState::eMaintain,
						  ServerState::eGreen, ServerState::eYellow, ServerState::eGreen, ServerState::eGreen,
						  ServerState::eGreen, ServerState::eYellow};

// The players' questions to the customer service.
struct CustomerQuestions {
	struct PlayerQuestions {
		std::string newQuestions; // as Lua records for the client's list, the latest first
		bool hasReadAnswer = false; // whether the player has read the only answer, which belongs to an old question
	};
	std::map<std::string, PlayerQuestions> byPlayer; // by player id
};

const Kept questions("customerService", [](Player &player, Archive &chest) {
	auto &his = the<CustomerQuestions>().byPlayer[std::to_string(player.id.value())];
	chest(his.newQuestions, his.hasReadAnswer);
});

std::string queryValue(const std::string &query, const std::string &key)
{
	for(auto &field : split(query, "&?"))
		if(field.starts_with(key + "="))
			return urldecode(field.substr(key.size() + 1));
	return {};
}

std::string quoteForLua(const std::string &text)
{
	std::string all = "\"";
	for(const char c : text)
		all += c == '"' || c == '\\' ? std::string("\\") + c : c == '\n' ? "\\n" : std::string(1, c);
	return all + "\"";
}
}

std::string OperatorSite::serverList() const
{
	std::string list = fillPlaceholders("return {recent={31}, recommend={%d, %d}, servers={\n", {NEWEST, SERVERS});
	for(int id = 1; id <= SERVERS; id++)
		list += fillPlaceholders("[%d]={sn=%d, name=\"%d区 %s\", state=%d, host=\"127.0.0.1\", port=%d},\n",
								 {id, id, id, NAMES[(id - 1) % 10], STATES[(id - 1) % 10], gamePort});
	return list + "}}\n";
}

// The customer service. Every player has two old questions, one of them answered. New questions are added to the list
// but never answered.
std::string OperatorSite::answerHelpRequest(const std::string &query)
{
	const std::string action = queryValue(query, "action");
	if(action == "query_contact_info")
		return "return {phone_num=\"400-000-0000\", qq_num=\"10000\", qq_group=\"20000\"}";
	auto &questions = the<CustomerQuestions>().byPlayer[queryValue(query, "player_id")];
	if(action == "read_all")
		questions.hasReadAnswer = true;
	if(action == "submit")
		questions.newQuestions =
			fillPlaceholders("{submit_time=%d, type=%d, content=%s, reply=\"\", read_state=0, reply_time=0},\n",
							 {int64_t(the<WallClock>().now()), std::atoi(queryValue(query, "type").c_str()),
							  quoteForLua(queryValue(query, "content"))}) +
			questions.newQuestions;
	if(action != "query_question")
		return "return true";
	return "return {\n" + questions.newQuestions +
		   "{submit_time=1766319240, type=3, content=\"黑风关打通之后，宝箱没有弹出来。\", "
		   "reply=\"宝箱已补发到您的邮件，请查收。祝您江湖路顺。\", read_state=" +
		   (questions.hasReadAnswer ? "1" : "0") +
		   ", reply_time=1766320000},\n"
		   "{submit_time=1766367360, type=1, content=\"充了月卡，元宝还没有到。\", reply=\"\", read_state=0, "
		   "reply_time=0}}";
}

OperatorSite::Page OperatorSite::answer(const std::string &address, const std::string &body)
{
	const std::string path = address.substr(0, address.find('?')), query = address.substr(path.size());
	if(const auto replaced = replacedPages.find(path); replaced != replacedPages.end())
		return replaced->second;
	if(path == "/login_info.php")
		return {.body = serverList()};
	if(path == "/verify.php")
		return {.body =
					fillPlaceholders(R"({"code":0,"uid":"%s","nickname":"%s","session_id":"%s","unixtime":1700000000})",
									 {"u" + queryValue(query, "sid"), "%25E7%2581%25AF", "token"})};
	if(path == "/vivo/getOrderNum.php")
		return {.body = fillPlaceholders(R"({"orderNumber":"n1","accessKey":"k1","orderAmount":"%s"})",
										 {queryValue(query, "orderAmount")})};
	if(path == "/receipts.php")
		return {.body = "return {\"" + queryValue(body, "transactionId") + "\"}"};
	if(path == "/pay.php") {
		const int amount = std::atoi(queryValue(body, "amount").c_str());
		return {onPayment && onPayment(queryValue(body, "order"), amount, queryValue(body, "type") == "1") ? 200 : 404};
	}
	if(path == "/help.php")
		return {.body = answerHelpRequest(query)};
	if(path == "/notice.html")
		return {.body = "<h1>灯亮了，戏开场</h1>"};
	return {path.starts_with("/omintf/") ? 200 : 404};
}

std::string OperatorSite::respondToHttp(const std::string &request)
{
	const size_t start = request.find('/'), head = request.find("\r\n\r\n");
	const Page page = answer(request.substr(start, request.find(' ', start) - start), request.substr(head + 4));
	return fillPlaceholders("HTTP/1.1 %d .\r\nContent-Length: %d\r\n\r\n", {page.status, page.body.size()}) + page.body;
}
