#include "client/resources/MakeMd5List.h"

#include <fstream>
#include <span>
#include <stdexcept>

#include "client/resources/vessa/Utility.h"
#include "engine/base/Digest.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"

namespace client::HttpDownload {
namespace fs = std::filesystem;

namespace {

/// Path, digest and length.
void Add(std::span<const std::string> fields, const std::string& urlPrefix, Md5FileListInfo& info) {
    const auto length = engine::ParseInteger(fields[2]);
    if (!length) throw std::runtime_error(fields[2] + " is no length");
    if (info.m_Dic.contains(fields[0])) throw std::runtime_error(fields[0] + " is there twice");
    const auto item = std::make_shared<Md5FileItem>();
    item->strFilePath = fields[0];
    item->strFileURL = urlPrefix + fields[0];
    item->strMd5 = engine::Lower(fields[1]);
    item->nLength = *length;
    info.nAllFileSize += *length;
    info.m_List.push_back(item);
    info.m_Dic[fields[0]] = item;
}

}  // namespace

void Md5FileItem::Faild(std::int64_t& total) {
    total -= nRecvLength;
    nRecvLength = 0;
    nBeginTick = nLastActiveTick = {};
    ++nReDownCount;
}

void Md5FileItem::PushLen(std::int64_t& total, std::int64_t count) {
    nRecvLength += count;
    nLastActiveTick = engine::DateTime::Now();
    total += count;
}

void MakeMd5List::GetDirectorys(const fs::path& root, std::vector<fs::path>& folders) {
    for (const auto& entry : fs::directory_iterator(root)) {
        if (!entry.is_directory() || entry.is_symlink()) continue;
        folders.push_back(entry.path());
        try {
            GetDirectorys(entry.path(), folders);
        } catch (const fs::filesystem_error&) {
            // Nobody may look into this one.
        }
    }
}

std::vector<fs::path> MakeMd5List::GetFiles(const fs::path& root) {
    std::vector<fs::path> folders{root}, files;
    GetDirectorys(root, folders);
    std::error_code error;
    for (const fs::path& folder : folders)
        for (const auto& entry : fs::directory_iterator(folder, error))
            if (entry.is_regular_file(error)) files.push_back(entry.path());
    return files;
}

bool MakeMd5List::CreateMd5List(const fs::path& root) {
    try {
        std::string list;
        int number = 0;
        for (const fs::path& file : GetFiles(root)) {
            const std::string path = file.lexically_relative(root).generic_string(), digest = GetMD5HashFromFile(file);
            if (digest.empty()) throw std::runtime_error(path + " has no digest");
            const std::string line =
                std::to_string(++number) + "," + path + "," + digest + "," + std::to_string(fs::file_size(file));
            engine::LogInfo(line);
            list += line + "\n";
        }
        if (!engine::WriteFile("md5list.txt", list)) throw std::runtime_error("md5list.txt cannot be written");
        return true;
    } catch (...) {
        engine::LogError("CreateMd5List() fail,error:" + engine::CaughtText());
        return false;
    }
}

std::string MakeMd5List::GetMD5HashFromFile(const fs::path& file) {
    return vessa::Utility::GetMD5HashFromFile(file.string());
}

std::string MakeMd5List::GetMD5HashFromFile(std::istream& stream) {
    const auto digest = engine::Md5Of(stream);
    if (!digest) engine::LogError("GetMD5HashFromFile(Stream stream) The stream cannot be read.");
    return digest.value_or("");
}

bool MakeMd5List::ReadMd5List(const fs::path& file, const std::string& urlPrefix, Md5FileListInfo& info) {
    try {
        std::ifstream stream(file);
        if (!stream) throw std::runtime_error(file.string() + " cannot be read");
        for (std::string line; std::getline(stream, line);) {
            const auto fields = engine::Split(line, ',');
            if (fields.size() != 4) {
                engine::LogError("ReadMd5List, context line format error");
                return false;
            }
            Add(std::span(fields).subspan(1), urlPrefix, info);
        }
        return true;
    } catch (...) {
        engine::LogError("ReadMd5List() fail,error:" + engine::CaughtText());
        return false;
    }
}

bool MakeMd5List::ReadMd5List(std::string_view bytes, const std::string& urlPrefix, Md5FileListInfo& info) {
    try {
        const auto lines = engine::Split(bytes, '\n');
        for (std::size_t i = 0; i < lines.size(); ++i) {
            if (lines[i].empty()) continue;
            const auto fields = engine::Split(lines[i], ',');
            if (fields.size() != 3) {
                engine::LogError("ReadMd5List, context line format error\r\nline = " + std::to_string(i) + " " +
                                 lines[i]);
                return false;
            }
            Add(fields, urlPrefix, info);
        }
        return true;
    } catch (...) {
        engine::LogError("ReadMd5List() byte fail,error:" + engine::CaughtText());
        return false;
    }
}

}  // namespace client::HttpDownload
