#pragma once

#include <map>
#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "client/inspector/Collections.h"
#include "client/inspector/WatchData.h"
#include "engine/gui/Controls.h"
#include "engine/object/Component.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {

class ColorViewer;
class MaterialViewer;
class TextureViewer;
struct DrawData;
struct MethodData;

/// Looks into the running game: a window with the tree of its nodes, and one with all that the selected node is made
/// of, which can be changed there.
class RuntimeHierarchy : public engine::Component {
public:
    /// That of the developers' overlay; where there is none, the first one that was opened.
    static inline engine::Ref<RuntimeHierarchy> Instance;

    /// Seconds of real time between two searches for new roots.
    float updateRootRate = 3;
    /// Of its first window; the others have the following ones.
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
    /// Made when it is missing.
    WatchData& Get(engine::Ref<engine::Node> target);
    void RemoveAtWatchData(int index);

    // What drawers use. Each draws one row and changes the value in its place.

    /// False when there is nothing to write back.
    bool DrawPropertyOrField(const std::string& propertyName, const engine::ValueType& propertyType, void* property,
                             const engine::TypeInfo* parentType, int depth, int index, float namewidth);
    ColorViewer& Colors() const;
    TextureViewer& Textures() const;
    MaterialViewer& Materials() const;

protected:
    void OnStart() override;
    void OnGui() override;

private:
    // The windows and the tree.
    void Search();
    void SetWindowPosition();
    void SetWindowAnchor();
    void DrawMainWindows();
    void FindViewers();
    void CloseViewers();
    void HierarchyWindow();
    void DrawTree(float end);
    void DrawSceneButton(const std::string& name, int key);
    void DrawRoots(const std::vector<engine::Ref<engine::Node>>& nodes, int key, engine::gui::Lines& lines);
    void DrawTransform(engine::Node& node, int depth, bool isRootActive, engine::gui::Lines& lines);
    /// Whether it is to be destroyed.
    void DrawQuestion(engine::Node& node);
    void DrawNode(engine::Node& node, bool isActive);
    void Select(engine::Ref<engine::Node> node);

    // The panel.
    void DrawInspector(engine::Ref<engine::Node> target);
    void DrawNodeHeader(engine::Node& node);
    void DrawPose(engine::Node& node);
    /// True when it is to be removed.
    bool DrawComponent(engine::Component& component);
    /// True when there is a fixed drawer for such components.
    bool DrawByKind(engine::Component& component);
    void DrawMembers(engine::Component& component, const engine::TypeInfo& type);
    const DrawData* DrawObject(const engine::TypeInfo& type, void* object, int depth);
    void DrawField(const engine::Field& field, void* object, const engine::TypeInfo& parentType, int depth, int index);
    void DrawProperty(const engine::Property& property, void* object, const engine::TypeInfo& parentType, int depth,
                      int index, bool drawSet);
    bool DrawValue(const std::string& name, const engine::ValueType& type, void* value);
    bool DrawAsset(const engine::ValueType& type, const void* value);
    void DrawMethods(engine::Component& component, const DrawData* drawData, int depth);
    void DrawMethod(engine::Component& owner, const MethodData& method, int depth);

    // The static members of a type that the tester names.
    static const engine::TypeInfo* GetTypeFrom(const std::string& typeName, engine::TypeOrigin origin,
                                               bool checkComponent);
    void DrawStaticInspector();
    void ChooseStaticType();
    void AddStaticProperty();

    // What holds others. The row of the member gets sizes and buttons, and is closed before what stands below it.
    void DrawParts(engine::gui::Row& row, const engine::ValueType& type, void* value,
                   const engine::TypeInfo* parentType, int depth, int index);
    void DrawIEnumerable(engine::gui::Row& row, int depth, int index, const engine::ValueType& type, void* value,
                         const engine::TypeInfo* parentType);
    void DrawListChunk(const engine::ValueType& type, void* value, const engine::TypeInfo* parentType, int depth,
                       std::size_t first, std::size_t end);
    void DrawIDictionary(engine::gui::Row& row, int depth, int index, const engine::ValueType& type, void* value,
                         const engine::TypeInfo* parentType);
    void DrawNewEntry(DictionaryData& entry, const engine::ValueType& type, void* value,
                      const engine::TypeInfo* parentType, int depth);
    void DrawDictionaryChunk(const engine::ValueType& type, void* value, const engine::TypeInfo* parentType, int depth,
                             std::size_t first, std::size_t end);
    void DrawEntry(const std::string& name, const engine::ValueType& type, void* value, bool isEdited,
                   const engine::TypeInfo* parentType, int depth, std::size_t index);

    // The watch list, and the window that adds components.
    void DrawWatchList();
    void DrawWatched(const engine::Node& node, engine::Component& component, const std::string& name);
    void TrimWatchData();
    void AddComponentWindow();
    void AddNamedComponent();

    engine::Rect windowPos, resizePos, inspectorWindowPos;
    engine::Ref<ColorViewer> colorViewer;
    engine::Ref<TextureViewer> textureViewer;
    engine::Ref<MaterialViewer> materialViewer;
    glm::vec2 scrollViewPos{0}, insScrollPos{0}, watchScrollPos{0}, staticScrollPos{0};
    engine::Ref<engine::Node> selected;
    /// Of each loaded scene; behind them, those that outlive scenes.
    std::vector<std::vector<engine::Ref<engine::Node>>> roots;
    /// Of real time, from which on the next search runs.
    double timer = 0;
    /// Open scenes, by build index, and open nodes.
    std::set<int> sceneFolder;
    std::unordered_set<std::uint32_t> folder;
    /// The node whose row asks whether it is to be destroyed.
    std::uint32_t destroyInstanceID = 0;
    bool hide = true;
    bool drawWatch = false;
    bool lockTarget = false;
    /// Folded kinds of components, those whose static members are shown, and components whose methods are.
    std::set<std::type_index> showHideComponents, showHideStaticComponents;
    std::unordered_set<std::uint32_t> showHideComponentMethods;
    const engine::TypeInfo* staticType = nullptr;
    std::string staticTypeStr, addStaticStr;
    std::vector<std::string> inspect_static_property;
    engine::Rect addComponentWindowPos{15, 15, 500, 200};
    engine::Ref<engine::Node> addComponentTarget;
    std::string addComponentStr;
    /// Which part of a collection is open, by its place in the panel.
    std::unordered_map<int, ListData> listDatas;
    /// By the type of the map, too: another one has other entries.
    std::map<std::pair<int, const engine::ValueType*>, DictionaryData> dictDatas;
    /// Whose value is being drawn, by which the colour picker knows it again.
    std::string drawnPath;
    /// Some member of the component that is being drawn was changed.
    bool isEdited = false;

    BOOST_DESCRIBE_CLASS(RuntimeHierarchy, (Component), (updateRootRate, GUIWindowID, maximumDepth, ShowWindows), (),
                         ())
};

}  // namespace client
