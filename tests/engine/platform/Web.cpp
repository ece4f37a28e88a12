/*
 * Sends web requests to a small server on the loopback address and checks status, body, headers
 * and error text together. `Answer` picks the reply by the start of the request, and `Ask` turns a
 * path into a full address and steps the loop until the request is done. Other tests call
 * `Finish`, which completes a request without the loop, or cancel a stream from a second thread.
 */
#include <gmock/gmock.h>

#include <future>

#include "engine/platform/WebRequest.h"
#include "engine/run/Loop.h"
#include "tests/engine/platform/WebServer.h"

using namespace engine;

namespace {

std::string Answer(const std::string& head) {
    const auto is = [&](const char* start) { return head.starts_with(start); };
    const std::string close = "Connection: close\r\n";
    if (is("HEAD /size")) return "HTTP/1.1 200 OK\r\nContent-Length: 5000000000\r\n" + close + "\r\n";
    // Its header and body belong to the redirection alone; neither may show up in the final
    // result.
    if (is("GET /moved"))
        return "HTTP/1.1 302 Found\r\nLocation: /text\r\nX-Kind: old\r\nContent-Length: 3\r\n" + close + "\r\nold";
    // Has to stand before the plain `/text`, which would match this request too. From byte 2 on,
    // `hello` is `llo`.
    if (is("GET /text") && head.find("Range: bytes=2-\r\n") != std::string::npos)
        return "HTTP/1.1 206 Partial Content\r\nContent-Length: 3\r\n" + close + "\r\nllo";
    if (is("GET /text")) return "HTTP/1.1 200 OK\r\nContent-Length: 5\r\n" + close + "\r\nhello";
    // Promises nine bytes, sends four and closes.
    if (is("GET /cut")) return "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n" + close + "\r\nhell";
    return "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n" + close + "\r\ngone";
}

class Web : public testing::Test {
protected:
    // Keeps a proxy named in the environment from being asked for the loopback address.
    Web() { setenv("no_proxy", "127.0.0.1", 1); }
    std::shared_ptr<WebRequest> Ask(WebQuery query) {
        query.address = server.Address(query.address);
        auto request = WebRequest::Start(query);
        while (!request->IsDone()) {
            std::this_thread::yield();
            loop.Step();
        }
        return request;
    }
    Loop loop;
    WebServer server{Answer};
};

TEST_F(Web, AnswersAreWholeOrErrors) {
    struct Case {
        WebQuery query;
        int status;
        std::string body;
        std::string error;
    };
    // With an error the body differs by cause: a 404 and an answer over `most` leave it empty, but
    // a cut one keeps the four bytes that came. `most` is inclusive: 5 still lets `hello` through.
    const Case cases[] = {
        {{"/text"}, 200, "hello", ""},
        {{.address = "/text", .range = "2-"}, 206, "llo", ""},
        {{"/moved"}, 200, "hello", ""},
        {{"/missing"}, 404, "", "HTTP status 404"},
        {{"/cut"}, 200, "hell", "Transferred a partial file"},
        {{.address = "/text", .most = 5}, 200, "hello", ""},
        {{.address = "/text", .most = 4}, 200, "", "The answer is too long."},
    };
    for (const Case& test : cases) {
        const auto request = Ask(test.query);
        EXPECT_EQ(request->Status(), test.status) << test.query.address;
        EXPECT_EQ(request->Body(), test.body) << test.query.address;
        EXPECT_EQ(request->Error(), test.error) << test.query.address;
        EXPECT_EQ(request->Header("X-Kind"), "") << "a header of the redirection was kept";
    }
}

TEST_F(Web, AHeadTellsTheSizeOfWhatIsTooLargeToFetch) {
    const auto request = Ask({.address = "/size", .onlyHead = true});
    EXPECT_EQ(request->Error(), "");
    // Found in small letters although the server writes `Content-Length`.
    EXPECT_EQ(request->Header("content-length"), "5000000000");
}

TEST_F(Web, FilesOfTheMachineAnswerToo) {
    const auto request = WebRequest::Start({"file:///proc/self/comm"});
    request->Finish();
    EXPECT_EQ(request->Error(), "");
    // The kernel gives the name of the running program here, so the test binary has to be called
    // something beginning with this.
    EXPECT_TRUE(request->Body().starts_with("test_engine"));
    const auto missing = WebRequest::Start({"file:///none"});
    missing->Finish();
    EXPECT_NE(missing->Error(), "");
}

TEST_F(Web, ARequestCanBeFinishedAtOnce) {
    const auto request = WebRequest::Start({server.Address("/text")});
    bool told = false;
    request->WhenDone([&] { told = true; });
    request->Finish();
    // The callback has run by the time `Finish` returns, without a step of the loop.
    EXPECT_TRUE(told);
    EXPECT_EQ(request->TakeBody(), "hello");
}

TEST_F(Web, AWaitingStreamIsCancelledFromAnotherThread) {
    // `asked` holds back the cancelling until the server has the request, and `release` keeps the
    // server silent until then. Both are declared before the server because its thread uses them.
    std::promise<void> asked, release;
    WebServer silent([&](const std::string&) {
        asked.set_value();
        release.get_future().wait();
        return std::string();
    });
    WebStream stream({silent.Address("/")});
    std::thread canceller([&] {
        asked.get_future().wait();
        stream.Cancel();
    });
    EXPECT_THROW(stream.Open(), WebError);
    canceller.join();
    // Must come before `silent` is destroyed, since its destructor waits for the thread that is
    // still held here.
    release.set_value();
}

}  // namespace
