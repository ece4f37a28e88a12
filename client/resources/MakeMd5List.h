#pragma once

#include <cstdint>
#include <filesystem>
#include <istream>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/DateTime.h"

/// Lists of files with their digests and lengths, for those who prepare downloads.
namespace client::HttpDownload {

/// A file of a list, and how far its download is.
struct Md5FileItem {
    std::string strFileURL;
    /// Below the folder that the list is of.
    std::string strFilePath;
    std::string strMd5;
    std::int64_t nLength = 0;

    std::int64_t nRecvLength = 0;
    engine::DateTime nBeginTick;
    int nReDownCount = 0;
    engine::DateTime nLastActiveTick;

    /// Takes back what was received, also from the total of all files.
    void Faild(std::int64_t& total);
    void PushLen(std::int64_t& total, std::int64_t count);
};

struct Md5FileListInfo {
    std::vector<std::shared_ptr<Md5FileItem>> m_List;
    /// By path.
    std::map<std::string, std::shared_ptr<Md5FileItem>> m_Dic;
    std::int64_t nAllFileSize = 0;
};

/// Writes and reads the lists. A failure gives false and one log line; what was read before it stays.
class MakeMd5List {
public:
    /// Appends all folders below `root`, each before its own. Throws when `root` cannot be read.
    static void GetDirectorys(const std::filesystem::path& root, std::vector<std::filesystem::path>& folders);
    static std::vector<std::filesystem::path> GetFiles(const std::filesystem::path& root);

    /// Writes "md5list.txt" into the current folder, a line for each file: number, path, digest, length.
    static bool CreateMd5List(const std::filesystem::path& root);
    /// Empty when it cannot be read.
    static std::string GetMD5HashFromFile(const std::filesystem::path& file);
    static std::string GetMD5HashFromFile(std::istream& stream);

    /// Reads what CreateMd5List writes.
    static bool ReadMd5List(const std::filesystem::path& file, const std::string& urlPrefix, Md5FileListInfo& info);
    /// Lines of three fields: path, digest, length.
    static bool ReadMd5List(std::string_view bytes, const std::string& urlPrefix, Md5FileListInfo& info);
};

}  // namespace client::HttpDownload
