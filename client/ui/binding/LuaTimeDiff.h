#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "engine/base/DateTime.h"
#include "engine/object/Component.h"

namespace engine {
class WidgetLabel;
}

namespace client {

/// Counts down to a moment in two units: "5m:30s", "1d:3h".
class LuaTimeDiff : public engine::Component {
public:
    engine::Ref<engine::WidgetLabel> lable;

    /// Counts down from so many seconds; `{0}` in the format is the time that is left.
    void SetTime(int diffTime, const std::string& format);
    std::string GetDiffTime();

protected:
    void OnFrame() override;

private:
    void ShowTime();

    engine::DateTime overTime = engine::DateTime::Now();
    /// The moment has passed.
    bool isClose = true;
    std::string formatStr;
    int updateindex = 0;

    BOOST_DESCRIBE_CLASS(LuaTimeDiff, (Component), (lable), (), ())
};

}  // namespace client
