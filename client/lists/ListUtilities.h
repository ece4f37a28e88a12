#pragma once

#include <functional>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {
class WidgetTable;
}

namespace client {

/// A click moves the content of the scroll view above so that an object comes into its middle.
class UICenterTargetOnClick : public engine::Component, public engine::WidgetEvents {
public:
    engine::Ref<engine::Node> target;

    void OnClick() override;

private:
    BOOST_DESCRIBE_CLASS(UICenterTargetOnClick, (Component), (target, OnClick), (), ())
};

/// Would spring a panel to a place, but leaves the way there to classes that derive from it: by itself it stays.
class SpringPanelMoveBy : public engine::Component {
public:
    glm::vec3 target{0};
    float strength = 10;
    std::function<void()> onFinished;

    static engine::Ref<SpringPanelMoveBy> Begin(engine::Node& panel, glm::vec3 target, float strength,
                                                std::function<void()> onFinished);

protected:
    void OnFrame() override { AdvanceTowardsPosition(); }
    virtual void AdvanceTowardsPosition() {}

private:
    BOOST_DESCRIBE_CLASS(SpringPanelMoveBy, (Component), (target, strength), (), ())
};

/// Operations that tables of widgets lack.
namespace UITableExtension {

void AddChild(engine::WidgetTable& table, engine::Node& child);
/// Destroys a child of the table; false for any other node.
bool RemoveChild(engine::WidgetTable& table, engine::Node& child);
/// The children in the order of their places, hidden ones too.
std::vector<engine::Ref<engine::Node>> GetChildListEx(engine::WidgetTable& table);

}  // namespace UITableExtension
}  // namespace client
