/*
 * Keeps the live bindings by guid and carries traffic between them and the scripts. Creating and
 * retiring bindings only fills two batches, adds and removes, which Flush2Lua pushes; the scripts
 * answer with values by guid through SetChanges. Each value goes to its binding, while showing,
 * hiding and panel rebuilds are queued for ApplyDelayed. Scripts may call back in during a push or
 * a change, so queues are swapped out and bindings held by a shared pointer before control leaves
 * this code.
 */
#include "client/ui/binding/LuaBindManager.h"

#include <stdexcept>
#include <unordered_set>
#include <utility>

#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/lua/LuaManager.h"
#include "client/ui/binding/BaseBinding.h"
#include "client/ui/binding/LuaBindData.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetPanel.h"

namespace client {
namespace {

/// False, after a line in the log, when the binding cannot take the value. A wrong format is told of once.
bool Change(BaseBinding& binding, const ScriptScalar& value) {
    try {
        binding.DoChange(value);
        return true;
    } catch (const WrongFormat& error) {
        // Each value would tell of it again, and so would each cell of a list.
        static std::unordered_set<std::string> told;
        const auto object = binding.GetGameObj();
        // The key joins format and object name, so equal cells of a list share one message. A
        // repeat returns true to keep SetChanges from logging its own warning for it.
        if (!told.insert(binding.FormatStr() + (object ? object->Name() : "")).second) return true;
        Logger::Error("DoChanges:{0}", error.what());
    } catch (...) {
        Logger::Error("DoChanges:{0}", engine::CaughtText());
        // Needed only here, as the text of a WrongFormat already names the node.
        binding.LogRefusal();
    }
    return false;
}

}  // namespace

void LuaBindManager::Provide(const std::string& property, std::string_view owner, Maker maker) {
    // An existing entry is left as it is by try_emplace. The same owner may provide a property
    // again and replaces its maker below; a second owner is a programming error and throws.
    const auto [known, isNew] = sProperties.try_emplace(property, Property{std::string(owner), maker});
    if (!isNew && known->second.owner != owner)
        throw std::logic_error("The property " + property + " belongs to " + known->second.owner + " and to " +
                               std::string(owner));
    known->second.make = std::move(maker);
}

std::set<std::string> LuaBindManager::Properties() {
    std::set<std::string> names;
    for (const auto& [name, property] : sProperties) names.insert(name);
    return names;
}

void LuaBindManager::CreateBindObj(LuaBindData& node) {
    engine::Node& object = node.GetNode();
    // Such a node gets no binding and no guid, and is not counted; its root binds the nodes of the
    // group instead.
    if (node.PropertyName == BindRootProperty) {
        if (const auto root = object.Get<LuaBindRoot>())
            root->SetDadPath(node.GetNowPath());
        else
            Logger::Warn("BindRoot not find name = {0}", object.Name());
        return;
    }
    ++addBindCount;
    const auto property = sProperties.find(node.PropertyName);
    if (property == sProperties.end()) {
        Logger::Error("not find lua name={0}, bind ={1},\r\n{2}", object.Name(), node.PropertyName, object.Path());
        return;
    }
    // The constructor calls SetBindId, so a former binding of this node has already left uis when
    // the new one is entered.
    const auto binding = property->second.make(node);
    uis.emplace(binding->Guid(), binding);
    // Guids only grow, so the end is the right hint for the new entry.
    adds.emplace_hint(adds.end(), binding->Guid(), binding->LuaValuePath());
}

void LuaBindManager::RemoveBindObj(LuaBindData& node, bool isRemove, bool isForce) {
    if (node.PropertyName != BindRootProperty) {
        Retire(node.GetBindId(), isRemove);
    } else if (const auto root = node.GetNode().Get<LuaBindRoot>()) {
        root->CleanDadPath(isRemove, isForce);
    } else {
        Logger::Warn("BindRoot not find3 name = {0}", node.GetNode().Name());
    }
}

void LuaBindManager::TellValueless(const BaseBinding& binding) {
    // Each cell of a list would tell of it again.
    static std::unordered_set<std::string> told;
    const auto object = binding.GetGameObj();
    const std::string& path = binding.LuaValuePath();
    // Cells share the last part of their path: "Bag/Items/5/Name" and "Bag/Items/6/Name" both
    // count as "Name". Without a slash, rfind gives npos, and adding 1 wraps to 0, which keeps the
    // whole path.
    if (object && told.insert(object->Name() + path.substr(path.rfind('/') + 1)).second)
        Logger::Debug("{0}: the scripts gave {1} no value", object->Path(), path);
}

std::shared_ptr<BaseBinding> LuaBindManager::Retire(int guid, bool isRemove) {
    // Taking the entry out first makes a second call for the same guid find nothing, for instance
    // when the node is destroyed after its binding was dropped.
    const auto entry = uis.extract(guid);
    if (!entry) return nullptr;
    // Batch 0 means that no value ever came. That is worth telling only if the guid has left adds,
    // since until then the scripts have not been asked.
    if (entry.mapped()->batch == 0 && !adds.contains(guid)) TellValueless(*entry.mapped());
    if (isRemove)
        removes.emplace(guid, entry.mapped()->LuaValuePath());
    else
        adds.erase(guid);  // the scripts would never hear that it has gone
    if (++removeBindCount >= addBindCount) {
        Logger::Debug("addBindCount = {0}", addBindCount);
        Logger::Debug("removeBindCount = {0}", removeBindCount);
    }
    return entry.mapped();
}

void LuaBindManager::Flush2Lua() {
    // Adds go first: a binding made and retired between two flushes can be in both batches, and
    // the scripts must know it before they hear that it is gone.
    Push("AddBinds2", adds);
    Push("RemoveBinds2", removes);
}

void LuaBindManager::Push(const char* function, Batch& batch) {
    LuaState* scripts = LuaManager::State();
    // Without a script state the batch stays queued for a later flush.
    if (!scripts || batch.empty()) return;
    // The scripts may bind more while they are called.
    const Batch pushed = std::exchange(batch, {});
    // The batch has left the queue by now, so a failed call is logged and not repeated.
    try {
        scripts->CallGlobal(function, [&](lua_State* state) { PushValue(state, pushed); });
    } catch (...) {
        Logger::Error("{0}", engine::CaughtText());
    }
}

void LuaBindManager::SetChanges(const std::map<int, ScriptScalar>& changes) {
    // The time is taken only when the test log is on.
    const bool isTimed = GameSetting::Instance && GameSetting::Instance->IsPrintTestLog;
    const double start = isTimed ? engine::Time().Real() : 0;
    static int batches = 0;
    // A nested call gets a higher number. If batch 7 changes A and the scripts answer with batch 8
    // for B, B already carries 8 when batch 7 reaches it, and the older value is skipped.
    const int batch = ++batches;
    for (const auto& [key, value] : changes) {
        const auto found = uis.find(key);
        const auto binding = found == uis.end() ? nullptr : found->second;  // the change may retire it
        // Scripts that hear of an earlier change of this batch may have given a newer value.
        if (binding && binding->batch > batch) continue;
        // Set before the change, because ShowLater may be called within it and records this
        // number.
        if (binding) binding->batch = batch;
        if (!binding || !Change(*binding, value))
            Logger::Warn("SetChanges not find obj key={0},value={1}", key, BaseBinding::TextOf(value));
    }
    if (isTimed) Logger::RecordUpdateBindingDataCount((engine::Time().Real() - start) * 1000, changes.size());
    ApplyDelayed();
}

// Keeps a weak handle and the current batch, so Show can skip an order whose binding has ended or
// has had a newer value since. The binding must already be held by a shared pointer, so this
// cannot be called from its constructor.
void LuaBindManager::ShowLater(BaseBinding& binding, bool isShown) {
    (isShown ? GameActiveTrue : GameActiveFalse).push_back({binding.weak_from_this(), binding.batch});
}

void LuaBindManager::ApplyDelayed() {
    // Showing comes before the rebuild, so that the panels are rebuilt with the newly shown
    // objects active.
    Show(GameActiveTrue, true);
    // Panels queued during the loop go into the fresh list and wait for the next round; those
    // destroyed meanwhile are skipped.
    for (const auto& panel : std::exchange(PannleRefresh, {}))
        if (panel) panel->RebuildAllDrawCalls();
    Show(GameActiveFalse, false);
}

void LuaBindManager::Show(std::vector<Waiting>& objects, bool isShown) {
    // A page that wakes here may have its scripts change the others.
    for (const auto& [waiting, batch] : std::exchange(objects, {}))
        if (const auto binding = waiting.lock(); binding && binding->batch == batch)
            if (const auto object = binding->GetGameObj()) object->SetActive(isShown);
}

void LuaBindManager::PushLogGuid(int guid) {
    const auto found = uis.find(guid);
    if (found == uis.end()) return Logger::Warn("PushLogGuid not find obj guid={0}", guid);
    const BaseBinding& binding = *found->second;
    const auto object = binding.GetGameObj();
    Logger::Error("id={0},Name={1}", guid, object ? object->Name() : "");
    Logger::Error("id={0},Type={1}", guid, binding.ClassName());
    Logger::Error("id={0},pName={1},path={2},format={3}", guid, binding.PropertyName(), binding.LuaValuePath(),
                  binding.FormatStr());
}

std::string LuaBindManager::GetNameGuid(int guid) {
    const auto found = uis.find(guid);
    // An unknown guid gives an empty name.
    return found == uis.end() ? std::string() : GetTransformFullName(found->second->GetGameObj());
}

std::string LuaBindManager::GetTransformFullName(engine::Ref<engine::Node> transform) {
    std::string name;
    // Climbs to the top and puts each parent in front: "Name" in "Cell" in "Bag" becomes
    // "Bag.Cell.Name". A null start gives an empty text.
    for (; transform; transform = transform->Parent())
        name = name.empty() ? transform->Name() : transform->Name() + "." + name;
    return name;
}

}  // namespace client
