/*
 * Turns the JSON of a controller into tables that refer to each other by index.
 * AnimatorController::Read makes an empty controller and lets a ControllerReader fill it: clips
 * and parameters come before events and layers, which look them up by name and keep the row
 * number. Parameters, event lists, look-at bones, layers, states and transitions are read through
 * At, which logs what they throw and lets the next part go on. What is thrown outside At ends the
 * whole read.
 */
#include "engine/animate/AnimatorController.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/animate/ClipPlayer.h"
#include "engine/animate/StateBehaviour.h"
#include "engine/asset/AssetKinds.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace engine {
namespace {

using Controller = AnimatorController;

// Gives the row number that the tables store in place of a name, or -1. Among equal names the
// first row wins.
template <class Row>
int FindNamed(const std::vector<Row>& rows, std::string_view name) {
    const auto row = std::ranges::find(rows, name, &Row::name);
    return row == rows.end() ? -1 : static_cast<int>(row - rows.begin());
}

/// Whether Node::SendMessage can call it on any component: only templates tell which ones stand beside an animator.
bool IsOperation(const std::string& name) {
    const auto has = [&](const TypeInfo* type) {
        // An event carries a single argument, so a method with two or more parameters does not
        // count.
        const Method* method = type->isComponent ? type->FindMethod(name) : nullptr;
        return method && method->parameters <= 1;
    };
    const Types& types = Types::All();
    return std::ranges::any_of(types.List(TypeOrigin::Game), has) ||
           std::ranges::any_of(types.List(TypeOrigin::Engine), has);
}

class ControllerReader {
public:
    ControllerReader(Controller& controller, std::string file, const AssetSource& assets)
        : mController(controller), mFile(std::move(file)), mAssets(assets) {}

    void Read(Json json) {
        HasOnly(json, {"like", "model", "parameters", "events", "lookAt", "layers"}, "");
        // The other file is the base and this one is the patch. Objects merge field by field, so
        // "parameters": {"skillid": 2} changes that one alone, while an array such as "layers"
        // replaces the other's as a whole, and null removes a field.
        if (const std::string name = json.value("like", ""); !name.empty()) {
            Json whole = ReadOther(name);
            whole.merge_patch(json);
            json = std::move(whole);
        }
        // Must stay ahead of events and layers: both search the clips by name, and with an empty
        // list each of those searches would fail. Parameters precede layers for the same reason,
        // as conditions and blends name them.
        ReadClips(json.value("model", ""));
        ForEach(json, "parameters", [&](const auto& name, const Json& value) { ReadParameter(name, value); });
        ForEach(json, "events", [&](const auto& name, const Json& list) { ReadEvents(name, list); });
        At("lookAt", [&] { ReadLookAt(json.value("lookAt", Json::object())); });
        for (const Json& layer : json.at("layers")) {
            const std::string place = "layers[" + std::to_string(mController.layers.size()) + "]";
            // Added before it is read, so a damaged layer still takes its row and those after it
            // keep the index that they have in the file.
            Controller::Layer& added = mController.layers.emplace_back();
            At(place, [&] { ReadLayer(added, layer, layer.value("name", place)); });
        }
    }

private:
    template <class Step>
    void At(const std::string& place, const Step& step) const {
        // What the step stored before it threw stays. Steps that must work wholly or not at all
        // therefore build their result aside and store it last.
        try {
            step();
        } catch (const std::exception& exception) {
            LogError(mFile + ": " + place + ": " + exception.what());
        }
    }

    template <class Step>
    void ForEach(const Json& json, const std::string& key, const Step& step) const {
        const auto parts = json.find(key);
        if (parts == json.end()) return;
        for (const auto& [name, part] : parts->items())
            At(key + "." + name, [&, &name = name, &part = part] { step(name, part); });
    }

    /// Tells of the others: one that is misspelt would just be missing.
    bool HasOnly(const Json& json, std::initializer_list<std::string_view> fields, const std::string& place) const {
        // Goes on after the first unknown field, so that one read logs them all. Only
        // ReadTransitions acts on the result; elsewhere the field is logged and the rest is still
        // used.
        bool isWhole = true;
        for (const auto& [field, value] : json.items()) {
            if (std::ranges::find(fields, field) != fields.end()) continue;
            LogError(mFile + ": " + place + field + ": there is no such field");
            isWhole = false;
        }
        return isWhole;
    }

    /// `found` is what a search gave: -1 when there is none.
    static int Known(int found, const std::string& what, const std::string& name) {
        // Throwing here lets callers store the result as an index without a check of their own;
        // the nearest At turns it into a log line.
        if (found < 0) throw std::runtime_error("there is no " + what + " " + name);
        return found;
    }

    // Runs outside At, so a name that gives no text ends the read of the controller. Text that
    // does not parse counts as an empty object, and then just the fields of the asking file are
    // left.
    Json ReadOther(const std::string& name) const {
        const auto text = std::dynamic_pointer_cast<TextAsset>(mAssets ? mAssets(name, typeid(TextAsset)) : nullptr);
        if (!text) throw std::runtime_error("there is no controller " + name);
        const auto json = ParseJson(text->Text(), name);
        return json ? *json : Json::object();
    }

    /// A model brings its clips in a player.
    void ReadClips(const std::string& name) {
        // Clips keep the order of the player, and their row numbers are what State::Part::clip
        // holds. Without a player the list stays empty, and each state that names a clip logs its
        // own error later.
        const auto model = std::dynamic_pointer_cast<Template>(mAssets ? mAssets(name, typeid(Asset)) : nullptr);
        const Ref<ClipPlayer> player = model ? model->Root().GetBelow<ClipPlayer>(Search::All) : nullptr;
        if (!player) return LogError(mFile + ": there is no model with clips " + name);
        for (const auto& clip : player->clips) mController.clips.push_back({clip, {}});
    }

    int FindClip(const std::string& name) const {
        const auto row = std::ranges::find_if(mController.clips, [&](const auto& c) { return c.clip->name == name; });
        return Known(row == mController.clips.end() ? -1 : static_cast<int>(row - mController.clips.begin()), "clip",
                     name);
    }
    int FindParameter(const std::string& name) const {
        return Known(mController.FindParameter(name), "parameter", name);
    }

    // The way a value is written picks the kind: 0 is Integer, 0.5 and also 1.0 are Real, false is
    // Switch with a start of 0. A trigger starts at 0, which means not set.
    void ReadParameter(const std::string& name, const Json& value) {
        using Kind = Controller::ParameterKind;
        if (value.is_boolean())
            mController.parameters.push_back({name, Kind::Switch, double(value.get<bool>())});
        else if (value.is_number())
            mController.parameters.push_back(
                {name, value.is_number_integer() ? Kind::Integer : Kind::Real, value.get<double>()});
        else if (value == "trigger")
            mController.parameters.push_back({name, Kind::Trigger});
        else
            throw std::runtime_error("needs a number, true, false or \"trigger\"");
    }

    void ReadEvents(const std::string& clip, const Json& list) {
        // An unknown clip throws here, before an event is stored. A damaged event further down
        // ends its list, but those before it stay.
        std::vector<Controller::Event>& events = mController.clips[std::size_t(FindClip(clip))].events;
        for (const Json& event : list) {
            // Arguments are kept as text: [0.4, "Hit", 2] has its number put through ToText, and
            // [0.4, "Hit"] gets an empty one.
            const Json argument = event.size() > 2 ? event[2] : Json("");
            events.push_back({event.at(0).get<float>(), event.at(1).get<std::string>(),
                              argument.is_string() ? argument.get<std::string>() : ToText(argument.get<double>())});
            // Only a log line: the event stays in the list.
            if (const std::string& operation = events.back().operation; !IsOperation(operation))
                LogError(mFile + ": events." + clip + ": no component has the operation " + operation);
        }
    }

    void ReadLookAt(const Json& json) {
        // Assigned once all three lists are read, so a damaged one leaves all of them empty. A
        // list that is absent is empty too.
        mController.lookAt = {json.value("body", std::vector<std::string>()),
                              json.value("head", std::vector<std::string>()),
                              json.value("eyes", std::vector<std::string>())};
    }

    void ReadLayer(Controller::Layer& layer, const Json& json, const std::string& place) {
        HasOnly(json, {"name", "weight", "lookAt", "start", "any", "states"}, place + ".");
        layer.name = json.at("name");
        layer.weight = json.value("weight", 1.0f);
        layer.looksAt = json.value("lookAt", false);
        // "name" and "states" are required: without one of them the rest of the layer stays
        // unread.
        const Json& states = json.at("states");
        // States name each other.
        for (const auto& [name, state] : states.items()) layer.states.emplace_back().name = name;
        // All rows exist by now, so the references and indices taken here hold. A damaged state
        // keeps its row and its name, and transitions can still lead to it.
        for (Controller::State& state : layer.states) {
            const std::string here = place + "." + state.name;
            At(here, [&] { ReadState(layer, state, states.at(state.name), here); });
        }
        ReadTransitions(layer, layer.any, json, "any", place);
        // Without "start", or with one that names no state, the index stays 0, the first row.
        if (json.contains("start"))
            At(place + ".start", [&] { layer.start = FindState(layer, json.at("start").get<std::string>()); });
    }

    static int FindState(const Controller::Layer& layer, const std::string& name) {
        return Known(layer.FindState(name), "state", name);
    }

    // Transitions and behaviours are read before the clips, because an unknown clip throws and
    // leaves the rest of the state unread. In this order such a state can still be left.
    void ReadState(const Controller::Layer& layer, Controller::State& state, const Json& json,
                   const std::string& place) {
        HasOnly(json, {"clip", "blend", "clips", "speed", "loop", "behaviours", "next"}, place + ".");
        state.speed = json.value("speed", 1.0f);
        state.loops = json.value("loop", true);
        ReadTransitions(layer, state.next, json, "next", place);
        for (const Json& behaviour : json.value("behaviours", Json::array())) {
            std::shared_ptr<StateBehaviour> read;
            if (ReadValue(behaviour, ValueTypeOf<std::shared_ptr<StateBehaviour>>(), &read,
                          mFile + ": " + place + ".behaviours") &&
                read)
                state.behaviours.push_back(std::move(read));
        }
        // A lone clip is a part at place 0. Without "blend" the method ends below, which keeps
        // such a state at one part; "clips" is then not looked at.
        if (json.contains("clip")) state.parts.push_back({0, FindClip(json.at("clip"))});
        if (!json.contains("blend")) return;
        state.blend = FindParameter(json.at("blend"));
        // Each part has its own At, so an unknown clip costs only that part of the blend.
        for (const Json& part : json.at("clips"))
            At(place + ".clips", [&] { state.parts.push_back({part.at(0).get<double>(), FindClip(part.at(1))}); });
        // The file may list parts in any order: [[1, "Guard"], [0, "Rest"]] becomes Rest, Guard.
        // Parts at the same place keep the order of the file.
        std::ranges::stable_sort(state.parts, {}, &Controller::State::Part::place);
    }

    /// A damaged transition is left out: with a condition less it would run when it must not.
    void ReadTransitions(const Controller::Layer& layer, std::vector<Controller::Transition>& transitions,
                         const Json& owner, const char* key, const std::string& place) {
        for (const Json& json : owner.value(key, Json::array()))
            At(place + "." + key, [&] {
                if (!HasOnly(json, {"to", "when", "after", "fade", "again"}, place + "." + key + ".")) return;
                // Filled here and pushed last, so that a throw from an unknown state or a bad
                // condition leaves nothing behind.
                Controller::Transition transition;
                transition.to = FindState(layer, json.at("to"));
                for (const Json& condition : json.value("when", Json::array()))
                    transition.when.push_back(ReadCondition(condition));
                // {"to": "Idle"} waits for one full run of the clip, while with "when": ["hit"]
                // the default is 0 and the conditions alone decide.
                transition.after = json.value("after", transition.when.empty() ? 1.0f : 0.0f);
                transition.fade = json.value("fade", 0.0f);
                transition.again = json.value("again", false);
                transitions.push_back(std::move(transition));
            });
    }

    Controller::Condition ReadCondition(const std::string& text) const {
        using Test = Controller::Condition::Test;
        // Words are split at spaces, so "skillid > 0" gives three, but "skillid>0" is a single
        // word and is looked up as a parameter of that name. A fourth word lands in `more` and
        // makes the condition invalid.
        std::istringstream words(text);
        std::string name, test, value, more;
        words >> name >> test >> value >> more;
        if (test.empty()) {
            // "armed" becomes armed != 0 and "!armed" becomes armed == 0. `isOff` doubles as the
            // number of characters to cut off.
            const bool isOff = name.starts_with('!');
            return {FindParameter(name.substr(isOff)), isOff ? Test::Equal : Test::Unequal, 0};
        }
        const auto number = ParseReal(value);
        // In the order of Condition::Test, as the position is cast to it: ">" is at 3, which is
        // Greater. A new test must take the same position in both.
        const std::string tests[] = {"==", "!=", "<", ">"};
        const auto known = std::ranges::find(tests, test);
        if (!number || !more.empty() || known == std::end(tests))
            throw std::runtime_error("a condition is \"name\", \"!name\" or \"name == 1\" (also !=, < and >), not \"" +
                                     text + "\"");
        return {FindParameter(name), static_cast<Test>(known - std::begin(tests)), *number};
    }

    Controller& mController;
    std::string mFile;
    // Only a reference: the source must outlive the reader, which lives for a single statement in
    // AnimatorController::Read.
    const AssetSource& mAssets;
};

}  // namespace

// `current` stands on the left, as in the text of the condition. The comparison is exact; a double
// holds each int without loss, so == is dependable for integers and switches.
bool AnimatorController::Condition::Holds(double current) const {
    switch (test) {
        case Test::Equal:
            return current == value;
        case Test::Unequal:
            return current != value;
        case Test::Less:
            return current < value;
        default:
            return current > value;
    }
}

std::shared_ptr<AnimatorController> AnimatorController::Read(const Json& json, const std::string& file,
                                                             const AssetSource& assets) {
    auto controller = std::make_shared<AnimatorController>();
    // An exception that leaves the reader passes through here, and the caller then gets no
    // controller at all, not a half-filled one.
    ControllerReader(*controller, file, assets).Read(json);
    return controller;
}

int AnimatorController::Layer::FindState(std::string_view state) const {
    return FindNamed(states, state);
}
int AnimatorController::FindParameter(std::string_view parameter) const {
    return FindNamed(parameters, parameter);
}
int AnimatorController::FindLayer(std::string_view layer) const {
    return FindNamed(layers, layer);
}

}  // namespace engine
