#pragma once

#include <boost/describe/class.hpp>
#include <vector>

#include "engine/object/Component.h"

namespace engine {
class WidgetPanel;
}

namespace client {

class UITarvoGridLua;

/// Shelves behind the goods of a list: copies of the child "oneShelevs", one for each line in view. They scroll with
/// the list, which has no end of them.
class StoreShelveLogic : public engine::Component {
public:
    engine::Ref<UITarvoGridLua> targetGrid;
    engine::Ref<engine::WidgetPanel> targetPanel;
    /// Where a shelf stands in its line, as a part of the line's height from its lower edge.
    float DiffScale = 0;

    /// Makes the shelves for the present size of the view.
    void InitShowPos();

protected:
    void OnFrame() override;

private:
    void Place();

    float recordDiff = 0;
    float cellHight = 0;
    std::vector<engine::Ref<engine::Node>> shelveList;

    BOOST_DESCRIBE_CLASS(StoreShelveLogic, (Component), (targetGrid, targetPanel, DiffScale, InitShowPos), (), ())
};

}  // namespace client
