#include "engine/platform/WebRequest.h"

#include <algorithm>
#include <array>

#include "engine/run/Loop.h"

namespace engine {

std::shared_ptr<WebRequest> WebRequest::Start(WebQuery query) {
    const std::shared_ptr<WebRequest> request(new WebRequest(query));
    request->mWorker = std::thread([work = request.get()] { work->Work(); });
    Loop::Current().FinishLater(request);
    return request;
}

WebRequest::~WebRequest() {
    Cancel();
    if (mWorker.joinable()) mWorker.join();
}

void WebRequest::Work() {
    try {
        mStream.Open();
        mExpected = mStream.Length().value_or(0);
        std::array<char, 65536> piece;
        while (const std::size_t size = mStream.Read(piece.data(), piece.size())) {
            const std::scoped_lock lock(mLock);
            mBody.append(piece.data(), size);
            mReceived += static_cast<std::int64_t>(size);
        }
    } catch (const std::exception& error) {
        mError = error.what();
    }
    mReady = true;
}

float WebRequest::Progress() const {
    if (IsDone()) return 1;
    const std::int64_t expected = mExpected;
    return expected > 0 ? std::min(1.0f, static_cast<float>(mReceived) / static_cast<float>(expected)) : 0;
}

void WebRequest::Finish() {
    if (mWorker.joinable()) mWorker.join();
    Complete();
}

std::string WebRequest::TakeBody() {
    const std::scoped_lock lock(mLock);
    return std::exchange(mBody, {});
}

}  // namespace engine
