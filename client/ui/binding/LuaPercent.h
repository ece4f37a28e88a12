#pragma once

#include <boost/describe/class.hpp>
#include <vector>

#include "engine/object/Component.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

/// Shows how much is left of a waiting time, on sprites that empty and as whole seconds.
class LuaPercent : public engine::Component {
public:
    engine::Ref<engine::WidgetLabel> second;
    std::vector<engine::Ref<engine::WidgetSprite>> Sprites;

    /// The whole time in seconds; 0 stops the display.
    void SetMaxData(float max);
    /// The moment at which the time is over, on the game's clock.
    void SetNowData(float now);
    void SetActive(bool sa) { isActive = sa; }

protected:
    void OnFrame() override;

private:
    void Restart();

    float maxData = 0;
    float nowData = 0;
    bool isActive = true;

    BOOST_DESCRIBE_CLASS(LuaPercent, (Component), (second, Sprites), (), ())
};

}  // namespace client
