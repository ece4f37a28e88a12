/*
 * Drives one download as a small state machine that Update advances. A head request gives the
 * length, then the kept part of the file is checked against the stored version, and the rest is
 * asked for and appended as it arrives. Request errors and file system errors end in Fail. Once
 * all bytes are there, completed runs in a following Update.
 */
#include "client/resources/vessa/Download.h"

#include <filesystem>

#include "client/core/Logger.h"
#include "client/resources/vessa/Versions.h"
#include "engine/base/Files.h"
#include "engine/base/Numbers.h"
#include "engine/platform/WebRequest.h"

namespace client::vessa {

Download::Download(std::string url, std::string savePath, std::string version)
    : url(std::move(url)), savePath(std::move(savePath)), version(std::move(version)) {}

Download::~Download() = default;

void Download::Start() {
    request = engine::WebRequest::Start({.address = url, .onlyHead = true});
    state = State::HeadRequest;
    progress = 0;
    isDone = false;
    error.clear();
}

void Download::Update() {
    if (isDone) return;
    try {
        if (state == State::HeadRequest && request->IsDone()) {
            OpenFile();
        } else if (state == State::BodyRequest) {
            TakeBody();
        } else if (state == State::FinishRequest) {
            state = State::Completed;
            isDone = true;
            if (completed) completed();
        }
    } catch (const std::system_error& failure) {
        Fail(failure.what());
    }
}

void Download::OpenFile() {
    const auto length = engine::ParseInteger(request->Header("Content-Length"));
    if (!request->Error().empty() || length.value_or(-1) < 0)
        return Fail(request->Error().empty() ? "no length" : request->Error());
    maxlen = *length;
    std::filesystem::create_directories(std::filesystem::path(savePath).parent_path());
    fs = std::make_unique<engine::OutputFile>(savePath, engine::OutputFile::Content::Kept);
    // Kept bytes are continued only if they belong to this version and fit the length; an empty
    // version starts over.
    if (version.empty() || Versions::Get(savePath) != version || fs->Length() > maxlen) {
        Versions::Set(savePath, version);
        fs->Clear();
    }
    len = fs->Length();
    RequestBody();
}

void Download::RequestBody() {
    // With 400 of 1000 bytes kept the range is "400-"; with all 1000 nothing is requested.
    mFirst = len;
    if (len < maxlen) request = engine::WebRequest::Start({.address = url, .range = std::to_string(len) + "-"});
    state = len < maxlen ? State::BodyRequest : State::FinishRequest;
}

void Download::TakeBody() {
    // Asked before the bytes are taken: a transfer that ends in between is then read out by the
    // next Update.
    const bool isLast = request->IsDone();
    const std::string bytes = request->TakeBody();
    fs->Write(bytes);
    len += static_cast<std::int64_t>(bytes.size());
    progress = static_cast<float>(len) / static_cast<float>(maxlen);
    if (!isLast) return;
    if (!request->Error().empty()) return Fail(request->Error());
    if (mFirst > 0 && request->Status() == 200) {
        // This server knows no ranges: it has sent everything.
        fs->Clear();
        len = 0;
        // With len at 0 the new request sets mFirst to 0, so this restart cannot repeat.
        return RequestBody();
    }
    if (len != maxlen) return Fail("the file has another length");
    fs = nullptr;
    state = State::FinishRequest;
}

void Download::Fail(const std::string& text) {
    Logger::Error("{0}: {1}", url, text);
    error = text;
    // The file is closed but not deleted, so a later Start can resume from it.
    fs = nullptr;
    isDone = true;
}

}  // namespace client::vessa
