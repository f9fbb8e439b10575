#include "engine/Http.h"
#include "TestFiles.h"
#include "engine/Tcp.h"
#include "engine/Theatre.h"
#include <thread>

namespace {
// A web server of a few lines: each path has its whole response, head included.
struct HttpTest : testing::Test {
	HttpTest() : listener(the<Tcp>().listen(0)) {}

	void serve()
	{
		while(auto stream = listener->accept())
			visitors.push_back({std::move(stream), ""});
		std::string chunk;
		std::erase_if(visitors, [&](auto &visitor) {
			visitor.stream->read(chunk);
			visitor.request += chunk;
			const size_t head = visitor.request.find("\r\n\r\n");
			if(head == std::string::npos)
				return false;
			requests.push_back(visitor.request);
			const size_t path = visitor.request.find('/');
			visitor.stream->write(pages[visitor.request.substr(path, visitor.request.find(' ', path) - path)]);
			visitor.stream->shutDown();
			return true;
		});
	}

	HttpAnswer ask(HttpRequest request)
	{
		HttpAnswer answer;
		int times = 0;
		request.url.insert(0, request.url[0] == '/' ? "http://127.0.0.1:" + std::to_string(listener->port()) : "");
		request.complete = [&](const HttpAnswer &given) {
			answer = given;
			times++;
		};
		the<Http>().perform(request);
		EXPECT_EQ(times, 0);
		for(int i = 0; i < 3000 && !times; i++) {
			serve();
			the<Theatre>().tick(0.02);
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
		}
		EXPECT_EQ(times, 1);
		return answer;
	}

	struct Visitor {
		std::unique_ptr<TcpStream> stream;
		std::string request;
	};
	Runtime run;
	std::unique_ptr<TcpListener> listener;
	std::vector<Visitor> visitors;
	std::map<std::string, std::string> pages;
	std::vector<std::string> requests;
};
}

TEST_F(HttpTest, EndsWithItsStatusAndWith0WhenTheAnswerIsNotWhole)
{
	pages["/here"] = "HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nbody";
	pages["/cut"] = "HTTP/1.1 200 OK\r\nContent-Length: 40\r\n\r\nbody";
	pages["/gone"] = "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n";
	pages["/moved"] = "HTTP/1.1 302 Found\r\nLocation: /here\r\nContent-Length: 0\r\n\r\n";
	pages["/twice"] = "HTTP/1.1 302 Found\r\nLocation: /moved\r\nContent-Length: 0\r\n\r\n";
	pages["/file"] = "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n";
	EXPECT_EQ(ask({.url = "/here"}).body, "body");
	const struct {
		const char *url;
		int redirects, status;
	} cases[] = {{"/here", 0, 200}, {"/gone", 0, 404},	{"/cut", 0, 0},
				 {"/silent", 0, 0}, {"/moved", 0, 302}, {"/moved", 1, 200},
				 {"/twice", 1, 0},	{"/file", 1, 0},	{"file:///etc/hostname", 0, 0}};
	for(const auto &each : cases)
		EXPECT_EQ(ask({.url = each.url, .redirects = each.redirects}).status, each.status) << each.url;
}

TEST_F(HttpTest, PostsAndSavesToAFileWithProgress)
{
	const TestFiles files;
	const std::string content(50000, 'x');
	pages["/big"] = "HTTP/1.1 200 OK\r\nContent-Length: 50000\r\n\r\n" + content;
	std::vector<int64_t> progress;
	const auto answer =
		ask({.url = "/big", .post = "receipt=1", .saveTo = files.path("saved"), .progress = [&](int64_t received) {
				 progress.push_back(received);
			 }});
	EXPECT_EQ(answer.status, 200);
	EXPECT_EQ(answer.body, "");
	EXPECT_EQ(the<Files>().read("saved"), content);
	EXPECT_EQ(progress.back(), 50000);
	EXPECT_NE(requests[0].find("POST /big"), std::string::npos);
	EXPECT_NE(requests[0].find("receipt=1"), std::string::npos);
	EXPECT_EQ(ask({.url = "/big", .saveTo = files.path("no/such/folder")}).status, 0);
}
