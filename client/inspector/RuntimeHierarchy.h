#pragma once

#include <set>
#include <string>
#include <unordered_set>
#include <vector>

#include "client/inspector/AddComponentWindow.h"
#include "client/inspector/InspectorPanel.h"
#include "client/inspector/MemberDrawer.h"
#include "client/inspector/SelectionOutline.h"
#include "client/inspector/StaticInspector.h"
#include "client/inspector/Viewers.h"
#include "client/inspector/WatchList.h"
#include "engine/object/Component.h"
#include "engine/object/Node.h"

namespace client {

/// Looks into the running game: a window with the tree of its nodes, and one with all that the selected node is made
/// of, which can be changed there.
class RuntimeHierarchy : public engine::Component {
public:
    /// The inspector of the developers' overlay; without an overlay, the first one that was opened.
    static inline engine::Ref<RuntimeHierarchy> Instance;

    /// Seconds of real time between two searches for new roots.
    float updateRootRate = 3;
    /// The number of its first window; the others have the following ones.
    int GUIWindowID = 50120;
    /// How deep members of members are shown.
    int maximumDepth = 5;
    engine::Array<WatchData> watchDatas;

    void ShowWindows();
    engine::Ref<engine::Node> Selected() const { return selected; }

    // Properties that are shown whatever is selected.

    /// False when the component has no such property, or it is watched already.
    bool AddProperty(engine::Ref<engine::Node> target, engine::Ref<engine::Component> component,
                     const std::string& propertyName);
    /// The watched members of a node. Made when they are missing.
    WatchData& Get(engine::Ref<engine::Node> target);
    void RemoveAtWatchData(int index);

protected:
    void OnStart() override;
    void OnGui() override;

private:
    void Search();
    void SetWindowPosition();
    void SetWindowAnchor();
    void DrawMainWindows();
    void FindViewers();
    void HierarchyWindow();
    void DrawTree(float end);
    void DrawSceneButton(const std::string& name, int key);
    void DrawRoots(const std::vector<engine::Ref<engine::Node>>& nodes, int key, engine::gui::Lines& lines);
    void DrawTransform(engine::Node& node, int depth, bool isRootActive, engine::gui::Lines& lines);
    /// Asks whether the node is to be destroyed.
    void DrawQuestion(engine::Node& node);
    void DrawNode(engine::Node& node, bool isActive);
    void Select(engine::Ref<engine::Node> node);

    void InspectorWindow();
    void TrimWatchData();

    engine::Rect windowPos, resizePos, inspectorWindowPos;
    glm::vec2 scrollViewPos{0}, insScrollPos{0};
    engine::Ref<engine::Node> selected;
    /// The roots of each loaded scene; behind them, the nodes that outlive scenes.
    std::vector<std::vector<engine::Ref<engine::Node>>> roots;
    /// The real time from which on the next search runs.
    double timer = 0;
    /// Open scenes, by build index, and open nodes.
    std::set<int> sceneFolder;
    std::unordered_set<std::uint32_t> folder;
    /// The node whose row asks whether it is to be destroyed.
    std::uint32_t destroyInstanceID = 0;
    bool hide = true;
    bool drawWatch = false;

    Viewers mViewers;
    MemberDrawer mMembers{mViewers};
    AddComponentWindow mAdding;
    InspectorPanel mPanel{mMembers, mViewers, mAdding};
    StaticInspector mStaticInspector;
    SelectionOutline mOutline;
    WatchList mWatchList;

    BOOST_DESCRIBE_CLASS(RuntimeHierarchy, (Component), (updateRootRate, GUIWindowID, maximumDepth, ShowWindows), (),
                         ())
};

}  // namespace client
