/*
 * Draws, in each GUI pass, a tree of the world's nodes on the left and the inspector of the chosen
 * node on the right, with a bar between them that can be dragged. Search refills the root lists at
 * intervals, and the tree walks them by index beside the current scenes. A click on a row can end
 * in Select, which sets the node that the right window hands to the panel and closes what was open
 * for the one before. What is unfolded, asked about or hidden is kept in fields, so that the next
 * pass finds it again.
 */
#include "client/inspector/RuntimeHierarchy.h"

#include <algorithm>
#include <cmath>

#include "client/inspector/ColorViewer.h"
#include "client/inspector/MaterialViewer.h"
#include "client/inspector/TextureViewer.h"
#include "client/inspector/Utility.h"
#include "engine/base/Log.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

using namespace engine;

/// Nodes outside of the scenes.
constexpr const char* LoadedNames[] = {"Game",      "OtherPlayerRoot", "NpcRoot",       "EffectRoot",
                                       "UIRootLua", "TimelineMgr",     "VirCamManager", "RoundFightCamera"};
/// The key by which the row of these nodes folds; -1 is no build index.
constexpr int LoadedKey = -1;
constexpr float Edge = 15;

std::string FoldSign(bool isOpen) {
    return isOpen ? "▼ " : "► ";
}

// erase tells how many keys it removed; zero means that the key was not there, so it is put in.
template <class Set, class Key>
void Toggle(Set& open, Key key) {
    if (!open.erase(key)) open.insert(key);
}

}  // namespace

// The first inspector to be opened takes Instance when that is still empty. The node is woken
// together with clearing hide, because the Hide button switches the node off as well.
void RuntimeHierarchy::ShowWindows() {
    if (!Instance) Instance = this;
    GetNode().SetActive(true);
    // The overlay can be switched off in its own panel.
    SetEnabled(true);
    hide = false;
}

// The sizes are changed before the windows are placed, since the width of the bar comes from
// buttonHeight: 25 gives a bar of 15, just the Edge that SetWindowPosition leaves between the two
// windows.
void RuntimeHierarchy::OnStart() {
    Search();
    if (ThisDevice().screenDensity < 120) {
        Utility::smallFieldWidth = 60;
        Utility::buttonWidth = 150;
        Utility::buttonHeight = 25;
    }
    SetWindowPosition();
    TrimWatchData();
}

// The viewers live on the same node as the inspector. The window number given here is a first
// value; OnGui hands an enabled viewer its own number in each pass.
void RuntimeHierarchy::FindViewers() {
    mViewers.colors = GetNode().GetOrAdd<ColorViewer>();
    mViewers.textures = GetNode().GetOrAdd<TextureViewer>();
    mViewers.materials = GetNode().GetOrAdd<MaterialViewer>();
    mViewers.colors->windowID = mViewers.textures->windowID = mViewers.materials->windowID = GUIWindowID;
    mViewers.materials->runtimeHierarchy = this;
    mViewers.Close();
}

void RuntimeHierarchy::OnGui() {
    // Also when one was removed through the inspector itself.
    if (!mViewers.AreThere()) FindViewers();
    mMembers.maximumDepth = maximumDepth;
    if (!hide) DrawMainWindows();
    // Three numbers from GUIWindowID on belong to the main windows, so with 50120 the others start
    // at 50123. They are counted without gaps: with materials and textures open, these get 50123
    // and 50124. With none open, last stays below first and the loop at the end does nothing.
    const int first = GUIWindowID + 3;
    int last = first - 1;
    if (mViewers.materials->Enabled()) mViewers.materials->windowID = ++last;
    if (mViewers.colors->Enabled()) mViewers.colors->windowID = ++last;
    if (mViewers.textures->Enabled()) mViewers.textures->windowID = ++last;
    if (mAdding.IsOpen()) mAdding.Draw(++last);
    // A touch brings the inspector to the front, and the three windows below cover the whole screen.
    for (int window = first; window <= last; ++window) gui::BringToFront(window);
}

void RuntimeHierarchy::DrawMainWindows() {
    gui::Window(GUIWindowID, windowPos, "Hierarchy", Utility::WindowStyle, false, [this] { HierarchyWindow(); });
    // All of the bar is its handle.
    resizePos = gui::Window(GUIWindowID + 1, resizePos, "", Utility::ResizeLine, true, [] {});
    gui::Window(GUIWindowID + 2, inspectorWindowPos, drawWatch ? "Watch List" : "Inspector", Utility::WindowStyle,
                false, [this] { InspectorWindow(); });
    // Comes after the bar was drawn, as its new place after a drag is known only then. The windows
    // on both sides follow in the next pass.
    SetWindowAnchor();
}

// On a screen 1920 wide, the tree takes 0 to 640 and the inspector begins at 655 with a width of
// 1265.
void RuntimeHierarchy::SetWindowPosition() {
    const glm::vec2 screen = ScreenSize();
    const float third = screen.x / 3;
    windowPos = {0, 0, third, screen.y};
    resizePos = {third, 0, Utility::buttonHeight - 10, screen.y};
    inspectorWindowPos = {third + Edge, 0, screen.x - third - Edge, screen.y};
}

void RuntimeHierarchy::SetWindowAnchor() {
    const auto width = static_cast<float>(ScreenSize().x);
    // No more than half the screen, or the lower bound of the clamp would pass the upper one,
    // which std::clamp does not allow. With a button width of 150 on a screen 200 wide, both
    // bounds become 100.
    const float least = std::min(Utility::buttonWidth, width / 2);
    // Windows begin at whole pixels.
    resizePos.x = std::floor(std::clamp(resizePos.x, least, width - least));
    // The bar moves sideways only; whatever a drag did to its height on the screen is undone.
    resizePos.y = 0;
    windowPos.width = resizePos.x;
    inspectorWindowPos.x = resizePos.x + resizePos.width;
    inspectorWindowPos.width = width - inspectorWindowPos.x;
}

// Returns at once until the time in timer has passed: a search at 10 s with a rate of 3 lets the
// next one run after 13 s. Setting timer to 0 asks for a search in the next pass.
void RuntimeHierarchy::Search() {
    const double now = Time().Real();
    if (now <= timer) return;
    timer = now + updateRootRate;
    const World& world = World::Current();
    roots.clear();
    // One list for each scene, in the order of the scenes, even when it is empty. DrawTree relies
    // on this and on the one further list behind them.
    for (const SceneHandle& scene : world.Scenes()) roots.push_back(scene.Roots());
    auto& loaded = roots.emplace_back();
    for (const char* name : LoadedNames)
        if (const Ref<Node> node = world.Find(name)) loaded.push_back(node);
}

void RuntimeHierarchy::HierarchyWindow() {
    Search();
    if (gui::Button("Reset Window Position", {.minWidth = 150}, Utility::ButtonStyle)) SetWindowPosition();
    const float width = windowPos.width - 2 * Edge, height = Utility::buttonHeight;
    // Laid out from the bottom up: Hide stands lowest, the watch button above it when something is
    // watched, and the tree ends where the topmost of them begins.
    Rect place{Edge, windowPos.height - Edge - height, width, height};
    // The click is only remembered here, so that the rest of the window is still drawn before the
    // node is switched off.
    const bool hides = gui::Button("Hide", {.at = place}, Utility::ButtonStyle);
    if (watchDatas.size() > 0) {
        place.y -= height + 2;
        drawWatch = gui::Toggle(drawWatch, "Watch List", {.at = place}, Utility::ButtonStyle);
    }
    DrawTree(place.y);
    if (hides) {
        hide = true;
        GetNode().SetActive(false);
    }
}

void RuntimeHierarchy::DrawTree(float end) {
    // Ends above the buttons, or nobody could reach the last rows. Title and first button stand above it.
    constexpr float Gap = 4;
    const float start = 2 * (gui::ControlHeight(Utility::ButtonStyle) + Gap);
    const gui::ScrollView view = Utility::BeginScrollView(scrollViewPos, {.height = end - start});
    // Each row asks Skips once, whether it is then drawn or not, so that rows outside the view are
    // passed over but still counted.
    gui::Lines lines(gui::ControlHeight(Utility::ButtonStyle));
    const auto scenes = World::Current().Scenes();
    for (std::size_t i = 0; i < scenes.size(); ++i) {
        const std::string name = scenes[i].Name();
        // Keeps the controls of scenes apart that have the same name.
        const gui::Scope scope(static_cast<std::uint32_t>(i));
        if (!lines.Skips()) {
            const gui::Row row;
            DrawSceneButton(name.empty() ? "Untitled" : name, scenes[i].BuildIndex());
            if (gui::Button("New Game Object", {.minWidth = 120}, Utility::ButtonStyle)) {
                World::Current().Create("New Game Object", scenes[i]);
                // The new node is in no root list yet; this makes the next pass search at once
                // instead of waiting for the interval.
                timer = 0;
            }
        }
        // A scene that was loaded since the last search has no roots yet.
        if (i + 1 < roots.size()) DrawRoots(roots[i], scenes[i].BuildIndex(), lines);
    }
    if (!lines.Skips()) DrawSceneButton("Loaded", LoadedKey);
    // The last list belongs to the nodes outside of the scenes. Two scenes make three lists; when
    // the number of scenes has changed since the search, the sum does not match and these rows
    // wait for the next one.
    if (roots.size() == scenes.size() + 1) DrawRoots(roots.back(), LoadedKey, lines);
}

void RuntimeHierarchy::DrawSceneButton(const std::string& name, int key) {
    if (gui::Button(FoldSign(sceneFolder.contains(key)) + " Scene : " + name, {.minWidth = 150}, Utility::ButtonStyle))
        Toggle(sceneFolder, key);
}

void RuntimeHierarchy::DrawRoots(const std::vector<Ref<Node>>& nodes, int key, gui::Lines& lines) {
    if (!sceneFolder.contains(key)) return;
    for (const Ref<Node> root : nodes) {
        // The lists can be some seconds old, so a root may have been destroyed since.
        if (!root) continue;
        // The same node may also be shown below another root.
        const gui::Scope scope(root->Id());
        DrawTransform(*root, 1, root->Active(), lines);
    }
}

// Draws the row of a node and then, when it is unfolded, those of its children, one step of 15
// further in. The children are visited even if the row itself was skipped, or the count of rows
// would be wrong. The state of the root is passed down unchanged.
void RuntimeHierarchy::DrawTransform(Node& node, int depth, bool isRootActive, gui::Lines& lines) {
    if (!lines.Skips()) {
        const gui::Scope scope(node.Id());
        const gui::Row row;
        gui::Space(static_cast<float>(depth) * 15);
        if (destroyInstanceID == node.Id())
            DrawQuestion(node);
        else
            DrawNode(node, isRootActive && node.Active());
    }
    if (node.ChildCount() > 0 && folder.contains(node.Id()))
        for (int i = 0; i < node.ChildCount(); ++i) DrawTransform(*node.Child(i), depth + 1, isRootActive, lines);
}

void RuntimeHierarchy::DrawQuestion(Node& node) {
    gui::Label("Are you sure?", {.minWidth = 150}, Utility::YelloLabelStyle);
    // The answer is stored first, and No stands left of the "or", so that both buttons are drawn
    // in each pass. The other way round, a click on Yes would leave No out.
    const bool isSure = gui::Button("Yes", {.width = 60}, Utility::ButtonStyle);
    if (gui::Button("No", {.width = 60}, Utility::ButtonStyle) || isSure) destroyInstanceID = 0;
    if (isSure) Destroy(node);
}

void RuntimeHierarchy::DrawNode(Node& node, bool isActive) {
    GuiStyle& style = selected == node
                          ? isActive ? Utility::SelectedButtonStyle : Utility::InactivatedSelectedButtonStyle
                      : isActive ? Utility::ButtonStyle
                                 : Utility::InactivatedButtonStyle;
    const bool hasChildren = node.ChildCount() > 0;
    const std::string sign = hasChildren ? FoldSign(folder.contains(node.Id())) : "";
    if (gui::Button(sign + node.Name(), {.minWidth = 150}, style)) {
        if (hasChildren) Toggle(folder, node.Id());
        // While the panel is locked, a click still folds the row but leaves the selection as it
        // is.
        if (!mPanel.IsLocked() && selected != node) Select(node);
    }
    const float width = std::clamp(windowPos.width / 4, 60.0f, 100.0f);
    // Nothing is destroyed yet: the row turns into the question the next time it is drawn. As
    // there is one id, asking for another node takes the question away from the first.
    if (gui::Button("Destroy", {.width = width}, Utility::ButtonStyle)) destroyInstanceID = node.Id();
}

// Puts away what was open for the node before: unfolded collections, the window for adding and the
// viewers. The watch list gives way too, or the new node would not be seen.
void RuntimeHierarchy::Select(Ref<Node> node) {
    selected = node;
    mOutline.Show(node);
    drawWatch = false;
    mMembers.FoldCollections();
    mAdding.Close();
    mViewers.Close();
}

void RuntimeHierarchy::InspectorWindow() {
    const gui::ScrollView view = Utility::BeginScrollView(insScrollPos);
    if (drawWatch) {
        mWatchList.Draw(watchDatas, mMembers);
        Utility::DrawLine(1);
        gui::Label("Static Inspector", {}, Utility::YelloLabelStyle);
        mStaticInspector.Draw(mMembers);
    } else if (selected) {
        mPanel.Draw(*selected);
    } else {
        gui::Label("no object selected", {}, Utility::LabelStyle);
    }
}

// Takes public properties that are neither obsolete nor secret, and each name once for a
// component. An exception during the lookup is logged and counts as a refusal.
bool RuntimeHierarchy::AddProperty(Ref<Node> target, Ref<Component> component, const std::string& propertyName) {
    std::vector<std::string>& names = Get(target).Get(component).propertyNames;
    try {
        const TypeInfo* type = Types::All().Of(*component);
        const Property* property = type ? type->FindProperty(propertyName) : nullptr;
        if (!property || !property->isPublic || property->isObsolete || property->IsSecret(&*component)) return false;
        if (std::ranges::find(names, propertyName) != names.end()) return false;
        names.push_back(propertyName);
        return true;
    } catch (...) {
        LogError(CaughtText());
        return false;
    }
}

WatchData& RuntimeHierarchy::Get(Ref<Node> target) {
    // Runs from the last entry to the first; the test comes before the decrement, so the unsigned
    // index ends properly at 0 and an empty list is not entered.
    for (std::size_t i = watchDatas.size(); i-- > 0;)
        if (watchDatas[i].targetObject == target) return watchDatas[i];
    watchDatas = Insert(watchDatas, {target, {}}, watchDatas.size());
    return watchDatas[watchDatas.size() - 1];
}

void RuntimeHierarchy::RemoveAtWatchData(int index) {
    watchDatas = RemoveAt(watchDatas, static_cast<std::size_t>(index));
}

// Trim comes first, as it can leave an entry without components. The indices are collected and
// removed together afterwards, since removing inside the loop would shift the entries still to be
// looked at.
void RuntimeHierarchy::TrimWatchData() {
    std::vector<std::size_t> dropped;
    for (std::size_t i = 0; i < watchDatas.size(); ++i) {
        watchDatas[i].Trim();
        if (!watchDatas[i].targetObject || watchDatas[i].components.empty()) dropped.push_back(i);
    }
    watchDatas = RemoveFrom(watchDatas, dropped);
}

}  // namespace client
