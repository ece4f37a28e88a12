#include <cstdio>
#include <fstream>
#include <map>
#include <utility>

#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace client {
namespace {

using engine::DateTime;

constexpr std::size_t LinesAtOnce = 10;
constexpr std::int64_t Period = 10 * 60 * DateTime::TicksPerSecond;
/// In kilobytes.
constexpr double FileMaxSize = 10240;

/// Lines that wait until it is worth opening their file.
class Pending {
public:
    void Add(std::string_view line) {
        mLines += line;
        ++mCount;
    }
    bool IsFull() const { return mCount > LinesAtOnce; }
    /// Throws when the file cannot be written; the lines are lost then, so that they do not pile up.
    void WriteTo(const std::string& file) {
        mCount = 0;
        Logger::WriteFile(file, std::exchange(mLines, {}));
    }

private:
    std::string mLines;
    std::size_t mCount = 0;
};

/// A line that begins with the present time.
std::string TimedLine(std::string_view text) {
    const DateTime now = DateTime::Now();
    const auto t = now.Split();
    return engine::Format(
        "{0:D4}-{1:D2}-{2:D2} {3:D2}:{4:D2}:{5:D2}:{6:D6} : {7}\r\n",
        {t.year, t.month, t.day, t.hour, t.minute, t.second, now.Ticks() % DateTime::TicksPerSecond / 10, text});
}

/// The backslash is part of the name, so that the files stand beside the data folder.
std::string FileName(const std::string& name) {
    return engine::AppFolders().persistent.string() + "\\" + name;
}

bool IsOn() {
    return GameSetting::Instance && GameSetting::Instance->IsPrintTestLog;
}

/// The log of binding updates: a new file every ten minutes, and when one has grown large.
class BindingLog {
public:
    void Add(std::string_view line) {
        const DateTime now = DateTime::Now();
        const bool isNewPeriod = now > mPeriodBegin + Period;
        if (isNewPeriod) {
            mPeriodBegin = now;
            ++mIndex;
        }
        const std::string folder = FileName("bindrecording");
        Prepare(folder);
        const std::string file = folder + "\\bindingcount" + std::to_string(mIndex) + ".log";
        mPending.Add(TimedLine(line));
        if (!mPending.IsFull() && !isNewPeriod) return;
        mPending.WriteTo(file);
        if (TTF::GetFileSize(file) > FileMaxSize) ++mIndex;
    }

private:
    /// Empties what an earlier run left, once.
    void Prepare(const std::string& folder) {
        if (mIsPrepared) return;
        mIsPrepared = true;
        if (!std::filesystem::create_directories(folder)) TTF::DelectDir(folder);
    }

    Pending mPending;
    DateTime mPeriodBegin = DateTime::Now();
    int mIndex = 1;
    bool mIsPrepared = false;
};

}  // namespace

void Logger::CachesSave(const std::string& fileName, std::string_view content) {
    static std::map<std::string, Pending> caches;
    Pending& lines = caches[fileName];
    lines.Add(content);
    if (lines.IsFull()) lines.WriteTo(fileName);
}

void Logger::WriteFile(const std::string& fileName, std::string_view content) {
    std::ofstream stream;
    stream.exceptions(std::ios::failbit | std::ios::badbit);
    stream.open(fileName, std::ios::binary | std::ios::app);
    stream << content;
    stream.flush();
}

void Logger::TestInfo(double seconds, std::string_view window) {
    if (!IsOn()) return;
    try {
        CachesSave(FileName("A_UIOpenTime.log"),
                   TimedLine(engine::Format("consume_time:{0},UI_Name:{1}", {seconds, window})));
    } catch (...) {
        std::printf("A_UIOpenTime日志文件%s打开/写入失败%s\\A_UIOpenTime.log\n",
                    std::filesystem::current_path().c_str(), engine::CaughtText().c_str());
    }
}

void Logger::RecordUpdateBindingDataCount(double milliseconds, std::size_t count) {
    if (IsOn())
        RecordUpdateBindingDataCount(engine::Format("consume_time:{0},    DataCount:{1}", {milliseconds, count}));
}

void Logger::RecordUpdateBindingDataCount(std::string_view line) {
    if (!IsOn()) return;
    static BindingLog log;
    try {
        log.Add(line);
    } catch (...) {
        std::puts("刷新绑定数据的更新量的日志文件失败");
    }
}

}  // namespace client
