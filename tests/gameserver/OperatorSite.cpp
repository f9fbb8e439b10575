/*
 * Answers HTTP requests with the pages of a game operator's web site. A raw request is cut into
 * address and body, the path in the address selects the page, and the page goes back with a status
 * line and its length. The server list and customer service answer in Lua tables, the login check
 * and order numbers in JSON. Players' questions live in one shared object keyed by player id,
 * which the help page changes and the archive of each player stores.
 */
#include "gameserver/OperatorSite.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "core/Texts.h"
#include "core/WallClock.h"
#include "engine/Runtime.h"
#include "gameserver/Kept.h"

namespace {
// The server list repeats these names and states. All servers lead to the test server.
struct ListedServer {
	const char *name;
	int state;
};
constexpr ListedServer LISTED_SERVERS[] = {
	{"灯影城", ServerState::eGreen},	{"黑风关", ServerState::eYellow}, {"无灯古寺", ServerState::eGreen},
	{"断魂桥", ServerState::eMaintain}, {"千灯阵", ServerState::eGreen},  {"点将台", ServerState::eYellow},
	{"清风渡", ServerState::eGreen},	{"悦来镇", ServerState::eGreen},  {"虎圈", ServerState::eGreen},
	{"箭楼雨", ServerState::eYellow},
};
constexpr int SERVER_COUNT = 40;

// Splits at the question mark too, because `answer` leaves it at the start of the query:
// "?sid=7&type=1" gives "7" for sid. The first match counts, and a missing key gives an empty
// string.
std::string queryValue(const std::string &query, const std::string &key)
{
	for(auto &field : split(query, "&?"))
		if(field.starts_with(key + "="))
			return urldecode(field.substr(key.size() + 1));
	return {};
}

std::string quoteForLua(const std::string &text)
{
	std::string quoted = "\"";
	for(const char c : text) {
		if(c == '\n') {
			quoted += "\\n";
			continue;
		}
		// Unescaped, a quote in a player's text would end the Lua string early, and a backslash
		// would change the character after it.
		if(c == '"' || c == '\\')
			quoted += '\\';
		quoted += c;
	}
	return quoted + "\"";
}

// ---------------------------------------------------------------- customer service
// Every player has two old questions, one of them answered. New questions are added to the list but never answered.

struct CustomerQuestions {
	struct PlayerQuestions {
		std::string newQuestions; // as Lua records for the client's list, the latest first
		bool hasReadAnswer = false; // whether the player has read the only answer, which belongs to an old question
	};
	std::map<std::string, PlayerQuestions> byPlayer; // by player id
};

const Kept keptQuestions("customerService", [](Player &player, Archive &archive) {
	// The key must be spelled like the player_id in the client's query, or the help page won't
	// find the restored questions.
	auto &questions = the<CustomerQuestions>().byPlayer[std::to_string(player.id.value())];
	archive(questions.newQuestions, questions.hasReadAnswer);
});

std::string makeQuestionRecord(const std::string &query)
{
	const int64_t submitTime = the<WallClock>().now();
	const int type = std::atoi(queryValue(query, "type").c_str());
	// The comma at the end lets `listQuestions` put these records in front of the two fixed ones.
	// A missing type becomes 0.
	return fillPlaceholders("{submit_time=%d, type=%d, content=%s, reply=\"\", read_state=0, reply_time=0},\n",
							{submitTime, type, quoteForLua(queryValue(query, "content"))});
}

std::string listQuestions(const CustomerQuestions::PlayerQuestions &questions)
{
	const std::string readState = questions.hasReadAnswer ? "1" : "0";
	return "return {\n" + questions.newQuestions +
		   "{submit_time=1766319240, type=3, content=\"黑风关打通之后，宝箱没有弹出来。\", "
		   "reply=\"宝箱已补发到您的邮件，请查收。祝您江湖路顺。\", read_state=" +
		   readState +
		   ", reply_time=1766320000},\n"
		   "{submit_time=1766367360, type=1, content=\"充了月卡，元宝还没有到。\", reply=\"\", read_state=0, "
		   "reply_time=0}}";
}

std::string answerHelpRequest(const std::string &query)
{
	const std::string action = queryValue(query, "action");
	if(action == "query_contact_info")
		return "return {phone_num=\"400-000-0000\", qq_num=\"10000\", qq_group=\"20000\"}";

	// Creates an empty entry for a player without questions, whose list then holds just the two
	// old ones.
	auto &questions = the<CustomerQuestions>().byPlayer[queryValue(query, "player_id")];
	if(action == "query_question")
		return listQuestions(questions);
	if(action == "read_all")
		questions.hasReadAnswer = true;
	if(action == "submit")
		questions.newQuestions = makeQuestionRecord(query) + questions.newQuestions;
	return "return true";
}
}

std::string OperatorSite::serverList() const
{
	std::string list =
		fillPlaceholders("return {recent={31}, recommend={%d, %d}, servers={\n", {SERVER_COUNT - 1, SERVER_COUNT});
	for(int id = 1; id <= SERVER_COUNT; id++) {
		// Ten entries serve 40 ids: id 11 gives index 10 % 10 = 0, the first name again.
		const ListedServer &server = LISTED_SERVERS[(id - 1) % std::size(LISTED_SERVERS)];
		list += fillPlaceholders("[%d]={sn=%d, name=\"%d区 %s\", state=%d, host=\"127.0.0.1\", port=%d},\n",
								 {id, id, id, server.name, server.state, gamePort});
	}
	return list + "}}\n";
}

bool OperatorSite::reportPayment(const std::string &form) const
{
	const int amount = std::atoi(queryValue(form, "amount").c_str());
	const bool isMonthCard = queryValue(form, "type") == "1";
	// Without a handler the payment counts as unknown, and `answer` returns 404.
	return onPayment && onPayment(queryValue(form, "order"), amount, isMonthCard);
}

OperatorSite::Page OperatorSite::answer(const std::string &address, const std::string &body)
{
	// Without a question mark, `find` returns npos: the path is then the whole address and the
	// query is empty.
	const std::string path = address.substr(0, address.find('?')), query = address.substr(path.size());
	// Checked first, so that a replacement wins over the normal page. It can also supply a path
	// that has no normal page.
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
	if(path == "/pay.php")
		return {reportPayment(body) ? OK : NOT_FOUND};
	if(path == "/help.php")
		return {.body = answerHelpRequest(query)};
	if(path == "/notice.html")
		return {.body = "<h1>灯亮了，戏开场</h1>"};

	const bool isClientReport = path.starts_with("/omintf/");
	return {isClientReport ? OK : NOT_FOUND};
}

std::string OperatorSite::respondToHttp(const std::string &request)
{
	const std::string headEnd = "\r\n\r\n";
	// For "POST /pay.php HTTP/1.1" the address is "/pay.php". The request must already contain the
	// blank line after its headers, because the body is taken from behind it.
	const size_t addressStart = request.find('/'), addressEnd = request.find(' ', addressStart);
	const std::string address = request.substr(addressStart, addressEnd - addressStart);
	const std::string body = request.substr(request.find(headEnd) + headEnd.size());

	const Page page = answer(address, body);
	// The body is appended after the placeholders are filled, so percent signs in a page stay as
	// they are. Its size is in bytes, as Content-Length requires, not in characters.
	return fillPlaceholders("HTTP/1.1 %d .\r\nContent-Length: %d\r\n\r\n", {page.status, page.body.size()}) + page.body;
}
