#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace engine {
class OutputFile;
class WebRequest;
}  // namespace engine

namespace client::vessa {

/// Fetches one file in the background and resumes where an earlier run has stopped, if the version is still the same.
/// Its owner calls Update once a frame.
class Download {
public:
    enum class State : std::int32_t { HeadRequest, BodyRequest, FinishRequest, Completed };

    Download(std::string url, std::string savePath, std::string version);
    ~Download();

    void Start();
    void Update();
    void Stop() { isDone = true; }

    /// Runs once, when the whole file is there; not after an error.
    std::function<void()> completed;

    // To be read.

    float progress = 0;
    bool isDone = false;
    std::string error;
    /// Bytes of the whole file, and those that are on the disk.
    std::int64_t maxlen = 0;
    std::int64_t len = 0;
    State state = State::HeadRequest;

private:
    void OpenFile();
    void RequestBody();
    void TakeBody();
    void Fail(const std::string& text);

    const std::string url, savePath, version;
    std::shared_ptr<engine::WebRequest> request;
    std::unique_ptr<engine::OutputFile> fs;
    /// Where the body that is asked for begins.
    std::int64_t mFirst = 0;
};

}  // namespace client::vessa
