#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "client/lua/LuaDLLEx.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
class WidgetPanel;
}  // namespace engine

namespace client {

class BaseBinding;
class LuaBindData;

/// Knows every live binding by its guid. It tells the scripts in batches which guids have come and gone, as
/// {[guid] = path}, and hands the values that they push for a guid to its binding.
class LuaBindManager {
public:
    /// Makes the binding of a node.
    using Maker = std::function<std::shared_ptr<BaseBinding>(LuaBindData& node)>;
    /// Each part of the client adds the properties of its own widgets at start-up. Throws for a name that another owner
    /// has.
    static void Provide(const std::string& property, std::string_view owner, Maker maker);

    static std::set<std::string> Properties();

    static void CreateBindObj(LuaBindData& node);
    static void RemoveBindObj(LuaBindData& node, bool isRemove, bool isForce);
    /// Takes a binding out of the live ones; what it holds goes with it. Null for an unknown guid.
    static std::shared_ptr<BaseBinding> Retire(int guid, bool isRemove);

    /// Calls the scripts' "AddBinds2", then "RemoveBinds2". Without scripts everything waits.
    static void Flush2Lua();
    /// Applies a batch. A change that fails is logged, the others still apply.
    static void SetChanges(const std::map<int, ScriptScalar>& changes);

    /// Shows or hides the object of a binding once the whole batch is applied, unless the binding has got another value
    /// by then. An object to be both shown and hidden ends hidden.
    static void ShowLater(BaseBinding& binding, bool isShown);
    /// These panels are drawn anew after the batch.
    static inline std::vector<engine::Ref<engine::WidgetPanel>> PannleRefresh;

    // Queries for debugging a window.

    static void PushLogGuid(int guid);
    /// "Root.Panel.Label"; empty for a guid that is not live.
    static std::string GetNameGuid(int guid);
    static std::string GetTransformFullName(engine::Ref<engine::Node> transform);

private:
    /// Paths by guid.
    using Batch = std::map<int, std::string>;

    static void Push(const char* function, Batch& batch);
    static void ApplyDelayed();
    /// A binding whose object waits to be shown or hidden, and the batch that said so.
    struct Waiting {
        std::weak_ptr<BaseBinding> binding;
        int batch;
    };
    static void Show(std::vector<Waiting>& objects, bool isShown);
    /// Logs a binding that goes without ever having got a value: mostly its path is misspelt, or inside a list cell it
    /// has the group of the window.
    static void TellValueless(const BaseBinding& binding);

    struct Property {
        std::string owner;
        Maker make;
    };
    static inline std::map<std::string, Property> sProperties;
    static inline std::unordered_map<int, std::shared_ptr<BaseBinding>> uis;
    static inline Batch adds, removes;
    static inline std::vector<Waiting> GameActiveTrue, GameActiveFalse;
    static inline int addBindCount = 0, removeBindCount = 0;
};

}  // namespace client
