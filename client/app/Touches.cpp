/*
 * Turns a written list of touches into input events. The constructor makes a row of each line and
 * sorts the rows by time; Play then walks them once, with mNext as the place reached. Its loop
 * stops at the first row that is not due, so it relies on that order.
 */
#include "client/app/Touches.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "engine/base/Files.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

using Kind = engine::InputEvent::Kind;

constexpr std::pair<std::string_view, Kind> Kinds[] = {
    {"down", Kind::TouchBegan}, {"move", Kind::TouchMoved}, {"up", Kind::TouchEnded}, {"cancel", Kind::TouchCancelled}};

}  // namespace

Touches::Touches(const std::filesystem::path& file, int pictureHeight) {
    const auto text = engine::ReadFile(file);
    if (!text) throw std::runtime_error("Cannot be read: " + file.string());
    std::istringstream lines(*text);
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        std::istringstream words(line);
        // Decimals are read with a point, whatever the global locale is.
        words.imbue(std::locale::classic());
        // Blank lines are skipped but counted, so the number in an error matches the file.
        if ((words >> std::ws).eof()) continue;
        Row row{};
        std::string name, more;
        glm::vec2& place = row.event.position;
        words >> row.second >> row.event.finger >> name >> place.x >> place.y;
        const auto* kind =
            std::find_if(std::begin(Kinds), std::end(Kinds), [&](const auto& k) { return k.first == name; });
        if (!words || words >> more || kind == std::end(Kinds))
            throw std::runtime_error(file.string() + ":" + std::to_string(number) +
                                     ": expected SECOND FINGER down|move|up|cancel X Y, not \"" + line + "\"");
        // The file counts from the top, the event from the bottom: 100 in a picture 720 high
        // becomes 620.
        place.y = static_cast<float>(pictureHeight) - place.y;
        row.event.kind = kind->second;
        mRows.push_back(std::move(row));
    }
    // Recordings written by hand may list one finger after the other.
    std::stable_sort(mRows.begin(), mRows.end(), [](const auto& a, const auto& b) { return a.second < b.second; });
}

void Touches::Play(double seconds) {
    if (!mStart) mStart = engine::Time().Real();
    std::vector<engine::InputEvent> due;
    for (; mNext < mRows.size() && mRows[mNext].second <= seconds; ++mNext) {
        // The event carries its written time, not the frame's: with a start at 10, rows at 0.5 and
        // 0.7 get 10.5 and 10.7, even if one slow frame plays both.
        const double moment = *mStart + mRows[mNext].second;
        due.push_back(std::move(mRows[mNext].event));
        due.back().moment = engine::Moment{moment, moment};
    }
    if (!due.empty()) engine::Input::Current().Play({std::move(due)});
}

}  // namespace client
