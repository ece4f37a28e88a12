#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "engine/platform/WebStream.h"
#include "engine/run/Operation.h"

namespace engine {

/// A web request that works beside the frames and is done on the main thread:
///
///     auto request = WebRequest::Start({.address = "https://…"});
///     co_await Until(request);
///     if (request->Error().empty()) Use(request->Body());
class WebRequest : public Operation {
public:
    static std::shared_ptr<WebRequest> Start(WebQuery query);
    ~WebRequest() override;

    float Progress() const override;
    bool IsReady() override { return mReady; }
    void Finish() override;
    /// Ends it soon, as an error.
    void Cancel() { mStream.Cancel(); }

    /// Takes the part of the answer that has arrived since the last call, also while more is coming.
    std::string TakeBody();

    // Known once it is done.

    /// Empty when all went well.
    const std::string& Error() const { return mError; }
    /// All of it, but for what was taken before.
    const std::string& Body() const { return mBody; }
    int Status() const { return mStream.Status(); }
    std::string Header(std::string_view name) const { return mStream.Header(name); }

private:
    explicit WebRequest(const WebQuery& query) : mStream(query) {}
    void Work();

    WebStream mStream;
    std::mutex mLock;
    std::string mBody;
    std::string mError;
    std::atomic<std::int64_t> mReceived = 0;
    std::atomic<std::int64_t> mExpected = 0;
    std::atomic<bool> mReady = false;
    std::thread mWorker;
};

}  // namespace engine
