#include "client/app/Touches.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "engine/base/Files.h"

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
        words.imbue(std::locale::classic());
        if ((words >> std::ws).eof()) continue;
        Moment moment{};
        std::string name, more;
        glm::vec2& place = moment.event.position;
        words >> moment.second >> moment.event.finger >> name >> place.x >> place.y;
        const auto* kind =
            std::find_if(std::begin(Kinds), std::end(Kinds), [&](const auto& k) { return k.first == name; });
        if (!words || words >> more || kind == std::end(Kinds))
            throw std::runtime_error(file.string() + ":" + std::to_string(number) +
                                     ": expected SECOND FINGER down|move|up|cancel X Y, not \"" + line + "\"");
        place.y = static_cast<float>(pictureHeight) - place.y;
        moment.event.kind = kind->second;
        mMoments.push_back(std::move(moment));
    }
    // Recordings written by hand may list one finger after the other.
    std::stable_sort(mMoments.begin(), mMoments.end(),
                     [](const auto& a, const auto& b) { return a.second < b.second; });
}

void Touches::Play(double seconds) {
    std::vector<engine::InputEvent> due;
    for (; mNext < mMoments.size() && mMoments[mNext].second <= seconds; ++mNext)
        due.push_back(std::move(mMoments[mNext].event));
    if (!due.empty()) engine::Input::Current().Play({std::move(due)});
}

}  // namespace client
