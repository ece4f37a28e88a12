#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <string>
#include <vector>

#include "demo/server/Listener.h"

namespace demo {

/// Serves the files of a folder over HTTP, whole or in ranges, as update hosts do.
class FileServer {
public:
    FileServer(int port, std::filesystem::path folder);
    int Port() const { return mListener.Port(); }

    /// The next GET that brings more than so many bytes breaks off after them.
    void CutNext(std::int64_t bytes) { mCut = bytes; }
    /// The requests so far: "GET a.zip", "GET a.zip 5-10".
    std::vector<std::string> Requests() const;

private:
    void Serve(Connection& connection);

    std::filesystem::path mFolder;
    std::atomic<std::int64_t> mCut = -1;
    mutable std::mutex mLock;
    std::vector<std::string> mRequests;
    Listener mListener;
};

}  // namespace demo
