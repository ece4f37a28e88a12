/*
 * Keeps a pool of cells that grows to the largest count asked for and binds each cell in use to an
 * entry. `setCount` stores the count and the path before it looks at the template. `Arrange` works
 * from these stored values, at once or when the template arrives, so a call made during the load
 * just replaces them.
 */
#include "client/lists/Ui2LuaBindList.h"

#include <algorithm>

#include "client/core/Logger.h"
#include "client/lists/GridCell.h"
#include "client/lists/GridForwarders.h"
#include "client/ui/StackLayout.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindManager.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/widget/WidgetGrid.h"

namespace client {

void Ui2LuaBindList::setCount(int count) {
    count = std::max(count, 0);
    // Each entry has a cell of its own.
    constexpr int most = 100'000;
    // A count that is too large leaves the list as it was, while a negative one empties it.
    if (count > most) return Logger::Error("No list makes {0} cells", count);
    const std::string path = DataRoot ? DataRoot->GetThisPath() : "";
    if (count == mCount && path == mDataPath) return;
    mCount = count;
    mDataPath = path;
    if (LoadPrefab) return Arrange();
    if (mLoad) return;  // on its way, or missing
    mLoad = LoadTicket::Now(PrefabPath, [this](const std::shared_ptr<engine::Asset>& asset) {
        LoadPrefab = std::dynamic_pointer_cast<engine::Template>(asset);
        if (LoadPrefab) {
            TellUntouchable(LoadPrefab->Root(), PrefabPath);
            return Arrange();
        }
        if (asset)
            Logger::Error("Can not load resource {0}", PrefabPath);
        else
            engine::LogError("CreateByIndex resObj is null ; bundle:" + PrefabPath);
    });
}

void Ui2LuaBindList::Arrange() {
    while (static_cast<int>(objs.size()) < mCount) AddCell();
    // With 5 cells and a count of 3, the first three get the entries 1 to 3 and the other two get
    // -1.
    for (int index = 0; index < static_cast<int>(objs.size()); ++index)
        if (const auto cell = objs[static_cast<std::size_t>(index)]) Show(*cell, index < mCount ? index + 1 : -1);
    LuaBindManager::Flush2Lua();
    if (const auto grid = GetNode().Get<engine::WidgetGrid>()) grid->Reposition();
    if (const auto stack = GetNode().Get<StackLayout>()) stack->ResetLayout();
}

void Ui2LuaBindList::AddCell() {
    const engine::Ref<engine::Node> cell = engine::Instantiate(LoadPrefab->Root(), GetNode());
    UIRootLua::InitDictionaryLable(*cell);
    cell->SetLocalScale(glm::vec3(1));
    cell->SetLocalPosition(glm::vec3(0));
    BindUnderRootsAbove(GetNode(), *cell);
    if (ScrollView)
        for (const auto& forwarder : cell->GetAllBelow<UITarvoDragScrollViewLua>(engine::Search::All))
            forwarder->mScroll = ScrollView;
    objs.push_back(cell);
}

void Ui2LuaBindList::Show(engine::Node& cell, int index) {
    cell.SetActive(index > 0);
    const auto binding = cell.Get<LuaBindIndex>();
    if (!binding) return;
    // `SetDadPath` stands before the index comparison because the path must reach the cell even
    // when its index is unchanged.
    const bool isElsewhere = DataRoot && binding->SetDadPath(mDataPath);
    if (isElsewhere || binding->GetIndex() != index) binding->SetIndex(index, mCount);
}

void Ui2LuaBindList::RemoveFirst() {
    if (objs.empty() || !objs.front()) return;
    Show(*objs.front(), -1);
    objs.front()->SetLastSibling();
    // A, B, C become B, C, A, here as among the siblings, so both orders agree. `mCount` and the
    // indices of the other cells stay until the next `Arrange`.
    std::ranges::rotate(objs, objs.begin() + 1);
}

void Ui2LuaBindList::UnLoadBundle() {
    if (!mLoad) return;
    // `LoadPrefab` is not reset, so a later `setCount` can still make cells from it.
    mLoad = {};
    PrefabPath.clear();
}

}  // namespace client
