/*
 * Sends HTTP requests to a small web server inside the test and checks the answers and the text of
 * the requests. Client and server share one thread, so requestAndWait takes turns between serving
 * and ticking until the answer arrives. The pages are complete raw answers with headers, which
 * lets a test send cut or redirecting ones. A status of 0 stands for a request that failed without
 * a usable answer.
 */
#include "engine/Http.h"
#include "NameServer.h"
#include "TestFiles.h"
#include "engine/Files.h"
#include "engine/Theatre.h"
#include "gameserver/WebServer.h"
#include <thread>

namespace {
struct HttpTest : testing::Test {
	HttpAnswer requestAndWait(HttpRequest request)
	{
		HttpAnswer answer;
		int answerCount = 0;
		// A bare path goes to the test server; a full address is used as it is.
		if(request.url.starts_with('/'))
			request.url = server.url() + request.url;
		request.complete = [&](const HttpAnswer &newAnswer) {
			answer = newAnswer;
			answerCount++;
		};
		the<Http>().perform(request);
		// The answer may not arrive inside perform, only during a later tick.
		EXPECT_EQ(answerCount, 0);
		// At most 3000 rounds of 0.02 seconds, so a request can see up to 60 seconds of game time
		// while the test itself waits much less.
		for(int i = 0; i < 3000 && !answerCount; i++) {
			server.handleRequests();
			the<Theatre>().tick(0.02);
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
		}
		EXPECT_EQ(answerCount, 1);
		return answer;
	}

	// The order of these members matters: the server needs the<Tcp>() from the runtime, and the
	// reference needs the server.
	Runtime run;
	WebServer server{the<Tcp>()};
	std::map<std::string, std::string> &pages = server.pages;
};
}

TEST_F(HttpTest, ReturnsTheStatusOr0ForAnIncompleteAnswer)
{
	pages["/here"] = "HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nbody";
	pages["/cut"] = "HTTP/1.1 200 OK\r\nContent-Length: 40\r\n\r\nbody";
	pages["/gone"] = "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n";
	pages["/moved"] = "HTTP/1.1 302 Found\r\nLocation: /here\r\nContent-Length: 0\r\n\r\n";
	pages["/twice"] = "HTTP/1.1 302 Found\r\nLocation: /moved\r\nContent-Length: 0\r\n\r\n";
	pages["/file"] = "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n";
	EXPECT_EQ(requestAndWait({.url = "/here"}).body, "body");

	// Without permitted redirects, the 302 itself is the answer. With one, "/moved" arrives at
	// "/here", but "/twice" meets a second redirect and gives 0. A redirect may not lead to a
	// local file either, and "/silent" has no page.
	const struct {
		const char *url;
		int redirects, status;
	} cases[] = {{"/here", 0, 200}, {"/gone", 0, 404},	{"/cut", 0, 0},
				 {"/silent", 0, 0}, {"/moved", 0, 302}, {"/moved", 1, 200},
				 {"/twice", 1, 0},	{"/file", 1, 0},	{"file:///etc/hostname", 0, 0}};
	for(const auto &expected : cases) {
		const HttpAnswer answer = requestAndWait({.url = expected.url, .maxRedirects = expected.redirects});
		EXPECT_EQ(answer.status, expected.status) << expected.url;
	}

	const auto otherConnection = the<Tcp>().open("127.0.0.1", server.port());
	while(otherConnection->connect() != TcpStream::Connect::made)
		std::this_thread::yield();
	otherConnection->write("\r\n\r\n"); // must not disturb other requests

	// The limit includes its own value: a body of 4 bytes passes with 4 and fails with 3.
	EXPECT_EQ(requestAndWait({.url = "/here", .maxBytes = 4}).status, 200);
	EXPECT_EQ(requestAndWait({.url = "/here", .maxBytes = 3}).status, 0);
}

TEST_F(HttpTest, DownloadToAFileReportsItsProgress)
{
	const TestFiles files;
	const std::string content(50000, 'x');
	pages["/big"] = "HTTP/1.1 200 OK\r\nContent-Length: 50000\r\n\r\n" + content;
	std::vector<int64_t> progress;
	const auto answer = requestAndWait(
		{.url = "/big", .post = "receipt=1", .saveTo = files.path("saved"), .progress = [&](int64_t received) {
			 progress.push_back(received);
		 }});

	EXPECT_EQ(answer.status, 200);
	// The content goes to the file and not to memory as well.
	EXPECT_EQ(answer.body, "");
	EXPECT_EQ(the<Files>().read("saved"), content);
	EXPECT_EQ(progress.back(), 50000);
	EXPECT_NE(server.requests[0].find("POST /big"), std::string::npos);
	EXPECT_NE(server.requests[0].find("receipt=1"), std::string::npos);

	pages["/empty"] = "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
	// There is nothing to write, but a file that cannot be created must still count as a failure.
	EXPECT_EQ(requestAndWait({.url = "/empty", .saveTo = files.path("no/such/folder")}).status, 0);

	// Cuts the page, headers included, to 40000 bytes while it still promises 50000. The failed
	// download must also remove the file that the earlier one saved under this name.
	pages["/big"].resize(40000);
	EXPECT_EQ(requestAndWait({.url = "/big", .saveTo = files.path("saved")}).status, 0);
	EXPECT_FALSE(the<Files>().has("saved"));
}

TEST_F(HttpTest, UsesTheProxyOnlyForOtherMachines)
{
	pages["/here"] = "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
	const std::string farUrl = "http://far.example:" + std::to_string(server.port()) + "/here";
	// The test server plays the proxy too.
	setenv("http_proxy", server.url().c_str(), 1);
	setenv("no_proxy", "near.example", 1);

	EXPECT_EQ(requestAndWait({.url = "/here"}).status, 200);
	requestAndWait({.url = farUrl});
	// A proxy gets the whole address in the first line of a request, whereas a server would get
	// just "/here".
	EXPECT_TRUE(server.requests.back().starts_with("GET " + farUrl)) << server.requests.back();
	setenv("no_proxy", "near.example,far.example", 1);
	EXPECT_EQ(requestAndWait({.url = farUrl}).status, 200);

	// The environment belongs to the whole process, so later tests would otherwise use this proxy.
	unsetenv("http_proxy");
	unsetenv("no_proxy");
}

TEST_F(HttpTest, OnlyFileDownloadsMayComeFromAProxyCache)
{
	const TestFiles files;
	// Neither page exists; only the headers of the two requests matter.
	requestAndWait({.url = "/page"});
	requestAndWait({.url = "/file", .saveTo = files.path("saved")});
	EXPECT_NE(server.requests[0].find("Cache-Control: no-cache\r\n"), std::string::npos);
	EXPECT_EQ(server.requests[1].find("Cache-Control"), std::string::npos);
}

TEST_F(HttpTest, TimesOutWhenTheServerNeverAnswers)
{
	// Port 0 lets the system choose a free one. The listener never replies, so only the timeout
	// can end the request.
	const auto silentListener = the<Tcp>().listen(0);
	EXPECT_EQ(requestAndWait({.url = "http://127.0.0.1:" + std::to_string(silentListener->port()), .timeoutSeconds = 1})
				  .status,
			  0);
}

TEST_F(HttpTest, DoesNotBlockWhenTheNameServerIsDead)
{
	nameServer.isSilent = true;
	const auto begin = std::chrono::steady_clock::now();
	EXPECT_EQ(requestAndWait({.url = "http://far.example", .timeoutSeconds = 1}).status, 0);
	// This request is left waiting on purpose, so that replacing the<Http>() has to give up an
	// unfinished name lookup without hanging.
	the<Http>().perform({.url = "http://far.example"});
	the<Theatre>().tick(0.1);
	run.provide<Http>(std::make_shared<Http>()); // as when the game ends meanwhile
	EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(8));
	nameServer.isSilent = false;
}
