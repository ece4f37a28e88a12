#pragma once

#include <boost/describe/class.hpp>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "engine/object/Component.h"

namespace engine {
class Template;
}

namespace client {

class LuaBindRoot;
class UITarvoScrollViewLua;

/// A short list: one cell for each entry, which a grid or a stack on the same object arranges. Cells that are not
/// needed are hidden until they are again.
class Ui2LuaBindList : public engine::Component {
public:
    /// The short path of the cell template.
    std::string PrefabPath;
    /// The cells are bound under its path. Their entries are counted from 1.
    engine::Ref<LuaBindRoot> DataRoot;
    /// Scrolls when its cells are dragged.
    engine::Ref<UITarvoScrollViewLua> ScrollView;

    void setCount(int count);
    /// Hides the first cell and puts it behind the others.
    void RemoveFirst();
    void UnLoadBundle();

protected:
    void OnDestroy() override { UnLoadBundle(); }

private:
    void Arrange();
    void AddCell();
    /// -1 hides a cell.
    void Show(engine::Node& cell, int index);

    int mCount = 0;
    /// The path under which the cells are bound.
    std::string mDataPath;
    std::vector<engine::Ref<engine::Node>> objs;
    LoadTicket mLoad;
    std::shared_ptr<engine::Template> LoadPrefab;

    BOOST_DESCRIBE_CLASS(Ui2LuaBindList, (Component),
                         (PrefabPath, DataRoot, ScrollView, setCount, RemoveFirst, UnLoadBundle), (), ())
};

}  // namespace client
