/*
 * Runs a transfer on a thread of its own, which gathers the bytes under a lock while the main
 * thread polls atomics for progress and completion. `Start` creates the worker and registers the
 * request with the loop. `Finish` joins the worker before it completes the operation, so error and
 * body can then be read without the lock.
 */
#include "engine/platform/WebRequest.h"

#include <algorithm>

#include "engine/run/Loop.h"

namespace engine {

std::shared_ptr<WebRequest> WebRequest::Start(WebQuery query) {
    const std::shared_ptr<WebRequest> request(new WebRequest(query));
    request->mWorker = std::thread([work = request.get()] { work->Work(); });
    Loop::Current().FinishLater(request);
    return request;
}

WebRequest::~WebRequest() {
    // Cancelling first makes a blocked read throw soon; joining alone could wait for the whole
    // transfer.
    Cancel();
    if (mWorker.joinable()) mWorker.join();
}

void WebRequest::Work() {
    try {
        mStream.Open();
        mExpected = mStream.Length().value_or(0);
        for (std::string piece = mStream.Read(); !piece.empty(); piece = mStream.Read()) {
            const std::scoped_lock lock(mLock);
            mReceived += static_cast<std::int64_t>(piece.size());
            if (mBody.empty())
                mBody = std::move(piece);
            else
                mBody += piece;
        }
    } catch (const std::exception& error) {
        mError = error.what();
    }
    // Set last, after success and failure alike, so whoever sees it also sees the finished error
    // and body.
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
