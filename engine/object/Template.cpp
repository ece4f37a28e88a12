/*
 * Turns JSON into node trees, assets and single values, led by the registered type information.
 * Reader first builds the nodes and queues the fields of their components; FillFields writes those
 * fields once the roots stand, so a reference may name a node that comes later in the text.
 * ReadParts and ReadChildren recurse through the tree, ReadInto through lists, maps, records and
 * assets written in place. What does not fit is thrown, caught by the nearest At, logged with its
 * place, and left out while its siblings go on. The queue points into the JSON and into the nodes,
 * so both must live until FillFields has run.
 */
#include "engine/object/Template.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/math/Space.h"
#include "engine/object/Copier.h"
#include "engine/object/Layers.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace engine {
namespace {

/// A fault inside a template: told once, at the place where the reader stands.
struct Misfit : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The elements of what must be a list.
const Json& Listed(const Json& json) {
    if (!json.is_array()) throw Misfit("needs a list");
    return json;
}

// Both bounds are inclusive: with 3 and 4, [1, 0, 0] and [1, 0, 0, 1] pass, two or five numbers do
// not. Callers may therefore index the first `least` results without a test of their own.
std::vector<float> Floats(const Json& json, std::size_t least, std::size_t most) {
    if (!json.is_array() || json.size() < least || json.size() > most)
        throw Misfit("needs " + std::to_string(least) + " numbers");
    std::vector<float> floats;
    for (const Json& number : json) {
        if (!number.is_number()) throw Misfit("needs numbers");
        floats.push_back(number.get<float>());
    }
    return floats;
}

glm::vec3 Vector3(const Json& json) {
    const auto f = Floats(json, 3, 3);
    return {f[0], f[1], f[2]};
}

/// [r, g, b], [r, g, b, a] or "#RRGGBBAA".
Color ReadColor(const Json& json) {
    if (json.is_string()) {
        auto text = json.get<std::string>();
        // Seven characters are the # and six digits, so full alpha is added: #FF8000 becomes
        // #FF8000FF.
        if (text.size() == 7) text += "FF";
        std::uint32_t bits = 0;
        const char* const end = text.data() + text.size();
        // The size is tested first, so the later tests find the characters they touch. from_chars
        // must stop exactly at the end, which refuses a text with a character that is no hex
        // digit; eight digits fit 32 bits.
        if (text.size() != 9 || text[0] != '#' || std::from_chars(text.data() + 1, end, bits, 16).ptr != end)
            throw Misfit("needs a colour such as #FF8000FF");
        // Red is the top byte, and the shift binds tighter than the &. FF8000FF gives 255, 128, 0
        // and 255, thus about (1, 0.502, 0, 1).
        return {(bits >> 24) / 255.0f, (bits >> 16 & 255) / 255.0f, (bits >> 8 & 255) / 255.0f, (bits & 255) / 255.0f};
    }
    const auto f = Floats(json, 3, 4);
    return {f[0], f[1], f[2], f.size() > 3 ? f[3] : 1};
}

/// [[time, value], …] or [[time, value, in, out], …].
Curve ReadCurve(const Json& json) {
    std::vector<CurveKey> keys;
    for (const Json& key : Listed(json)) {
        auto f = Floats(key, 2, 4);
        // Fills a short key with zeros: [0.5, 2] becomes [0.5, 2, 0, 0].
        f.resize(4);
        keys.push_back({f[0], f[1], f[2], f[3]});
    }
    return Curve(std::move(keys));
}

/// {"colors": [[time, colour], …], "alphas": [[time, alpha], …]}.
Gradient ReadGradient(const Json& json) {
    Gradient gradient;
    // Either list may be missing. The JSON has the time first but the key takes it last, hence
    // at(1) before at(0). A key with fewer than two entries makes at() throw, which gives up the
    // whole gradient.
    for (const Json& key : json.value("colors", Json::array()))
        gradient.colors.push_back({ReadColor(key.at(1)), key.at(0)});
    for (const Json& key : json.value("alphas", Json::array())) gradient.alphas.push_back({key.at(1), key.at(0)});
    return gradient;
}

/// As templates write a field: "width" for mWidth.
std::string ShortName(const std::string& field) {
    // The m counts as a prefix only before an upper-case letter: mWidth gives width, while mass
    // stays as it is. The casts matter because the character functions are undefined for negative
    // values.
    if (field.size() < 2 || field[0] != 'm' || !std::isupper(static_cast<unsigned char>(field[1]))) return field;
    return static_cast<char>(std::tolower(static_cast<unsigned char>(field[1]))) + field.substr(2);
}

/// ", only width height", for authors who have misspelt one. Empty when there are none.
std::string KnownFields(const TypeInfo& type) {
    // ReadFields takes `enabled` by itself and not from the list of fields, so it is added here by
    // hand for components.
    std::string known = type.isComponent ? " enabled" : "";
    for (const TypeInfo* part = &type; part; part = part->base)
        for (const Field& field : part->fields)
            if (!field.isStatic && !field.isConstant) known += " " + ShortName(field.name);
    return known.empty() ? known : ", only" + known;
}

// Holds what one reading shares: the file for the log lines, the source of named assets, the queue
// of component fields and the roots in which references are searched. For a tree, call ReadNode
// for the roots and then FillFields once. ReadInto and ReadAsset also work without nodes, but then
// a reference can only be null.
class Reader {
public:
    Reader(std::string file, AssetSource assets) : mFile(std::move(file)), mAssets(std::move(assets)) {}

    // Starts from a copy of the named template or from an empty node, then applies the other parts
    // on top. A Misfit thrown here costs the caller this one node with all below it.
    std::unique_ptr<Node> ReadNode(const Json& json, const std::string& parentPath) {
        if (!json.is_object()) throw Misfit("a node must be an object");
        const std::string name = NameOf(json);
        // A name with a slash is a path to a child that should exist already. It arrives here when
        // ReadChildren has not matched it, and no node may be made from it, since the slash
        // separates names in paths.
        if (name.find('/') != std::string::npos) throw Misfit("there is no node " + name);
        std::unique_ptr<Node> node;
        if (const auto source = json.find("template"); source != json.end())
            At(ChildPath(parentPath, name.empty() ? "Node" : name) + ".template",
               [&] { node = CopyOf(source->get<std::string>()); });
        // Also reached when the template could not be copied: At has logged that and left `node`
        // null, so the remaining parts still go into a plain node.
        if (!node) node = std::make_unique<Node>("Node");
        if (!name.empty()) node->SetName(name);
        // Takes the name from the node and not from the JSON, which may have none; the node then
        // goes by the name it began with.
        ReadParts(*node, json, ChildPath(parentPath, node->Name()));
        return node;
    }

    /// The values wait until all nodes stand, because they may name any of them.
    void FillFields(const std::vector<Node*>& roots) {
        mRoots = roots;
        // The component is passed twice: untyped, as the object that holds the fields, and typed,
        // which lets ReadFields accept `enabled`.
        for (const Waiting& waiting : mWaiting)
            ReadFields(*waiting.type, waiting.component, *waiting.fields, waiting.place, waiting.component);
    }

    // Serves components, assets and records alike. Each field has its own At, so one that does not
    // fit keeps its value and the others are still read; fields that the JSON does not name are
    // not touched.
    void ReadFields(const TypeInfo& type, void* object, const Json& fields, const std::string& place,
                    Component* component = nullptr) {
        if (!fields.is_object()) return Tell(place, "the fields must be an object");
        for (const auto& [key, value] : fields.items()) {
            const Field* field = type.FindField(key);
            // FindField was asked first, so a type with its own field of this name keeps it.
            // Assets and records pass no component and cannot be enabled.
            if (!field && component && key == "enabled") {
                At(place + ".enabled", [&, &value = value] { component->SetEnabled(value.get<bool>()); });
                continue;
            }
            // Second try with the prefix: width is looked up as mWidth. An empty key is kept out
            // because substr(1) would throw on it, outside of any At in this function.
            if (!field && !key.empty())
                field = type.FindField(std::string("m") + static_cast<char>(std::toupper(key[0])) + key.substr(1));
            if (!field || field->isStatic || field->isConstant)
                Tell(place, "there is no field " + key + KnownFields(type));
            else
                At(place + "." + key, [&, &value = value] {
                    ReadInto(*field->type, field->In(object), value, place + "." + field->name);
                });
        }
    }

    // `value` must point to a living object of exactly this type, for the casts check nothing.
    // Throws for a value that does not fit, but lists, maps and records catch the faults of their
    // elements one by one and keep the rest.
    void ReadInto(const ValueType& type, void* value, const Json& json, const std::string& place) {
        switch (type.kind) {
            case ValueKind::Bool:
                *static_cast<bool*>(value) = json.get<bool>();
                break;
            case ValueKind::Integer:
                // The kind is tested first because get would quietly cut 2.5 down to 2. SetInteger
                // then refuses what the field cannot hold.
                if (!json.is_number_integer() || !type.SetInteger(value, json.get<std::int64_t>()))
                    throw Misfit("needs a whole number that fits");
                break;
            case ValueKind::Real:
                // Whole numbers are taken too, so 3 need not be written 3.0.
                type.SetReal(value, json.get<double>());
                break;
            case ValueKind::Text:
                *static_cast<std::string*>(value) = json.get<std::string>();
                break;
            case ValueKind::Vector: {
                const auto floats =
                    Floats(json, static_cast<std::size_t>(type.floats), static_cast<std::size_t>(type.floats));
                // Floats was given the same number as both bounds, so exactly type.floats values
                // are written and none beyond the vector.
                std::copy(floats.begin(), floats.end(), static_cast<float*>(value));
                break;
            }
            // Written as three Euler angles, though the field holds a quaternion.
            case ValueKind::Rotation:
                *static_cast<glm::quat*>(value) = FromEuler(Vector3(json));
                break;
            case ValueKind::Color:
                *static_cast<Color*>(value) = ReadColor(json);
                break;
            case ValueKind::Curve:
                *static_cast<Curve*>(value) = ReadCurve(json);
                break;
            case ValueKind::Gradient:
                *static_cast<Gradient*>(value) = ReadGradient(json);
                break;
            case ValueKind::Enumeration:
                ReadEnumeration(type, value, json);
                break;
            case ValueKind::Reference:
                ReadReference(type, value, json);
                break;
            case ValueKind::Shared:
                ReadShared(type, value, json, place);
                break;
            case ValueKind::List:
            case ValueKind::Array:
                ReadList(type, value, json, place);
                break;
            case ValueKind::Map:
                ReadMap(type, value, json, place);
                break;
            case ValueKind::Record: {
                const TypeInfo* record = Types::All().Find(type.type);
                if (!record) throw Misfit("its type is not registered");
                // The record is changed in place, so the fields not named keep what they had.
                ReadFields(*record, value, json, place);
                break;
            }
            case ValueKind::Sequence:
            case ValueKind::Opaque:
                throw Misfit("cannot be given in a template");
        }
    }

    /// {"Type": {fields}}, as an asset of that type.
    std::shared_ptr<Asset> ReadAsset(const Json& json, const std::string& place) {
        const std::string name = json.is_object() && json.size() == 1 ? json.begin().key() : "";
        const TypeInfo* type = Types::All().Find(name);
        if (!type || !type->makeAsset)
            throw Misfit("needs {\"Type\": {fields}} with a registered type of asset, not \"" + name + "\"");
        auto asset = type->makeAsset();
        // Several copies of a template may share it, so it cannot name the nodes of one.
        const auto roots = std::exchange(mRoots, {});
        ReadFields(*type, type->ofAsset(*asset), json.begin().value(), place.empty() ? name : place + "." + name);
        mRoots = roots;
        return asset;
    }

    /// Runs a step; what does not fit is told with the place, and the reading goes on.
    template <class Step>
    bool At(const std::string& place, const Step& step) {
        // Catching std::exception takes in the errors of the JSON library, such as get<bool>() on
        // a number, beside Misfit and MissingReference.
        try {
            step();
            // True says only that no fault came up to this level. Those caught by an At further in
            // were logged there and do not count.
            return true;
        } catch (const std::exception& exception) {
            Tell(place, exception.what());
            return false;
        }
    }

private:
    // One component whose fields are still to be read. It owns neither the component nor the JSON,
    // both of which are used again in FillFields.
    struct Waiting {
        const TypeInfo* type;
        Component* component;
        const Json* fields;
        std::string place;
    };

    void Tell(const std::string& place, const std::string& fault) const {
        LogError(mFile + ": " + place + ": " + fault);
    }

    /// By number or by name.
    static int Layer(const Json& value) {
        const std::int64_t layer =
            value.is_string() ? LayerNumber(value.get<std::string>()) : value.get<std::int64_t>();
        // Tested in 64 bits before the cast, so that a number such as 4294967296 is refused and
        // does not shrink to layer 0.
        if (layer < 0 || layer > 31) throw Misfit("there is no such layer");
        return static_cast<int>(layer);
    }

    // Does not throw for a name that is no text: it counts as missing here and is told when
    // ReadPart comes to the same key.
    static std::string NameOf(const Json& node) {
        const auto name = node.find("name");
        return name != node.end() && name->is_string() ? name->get<std::string>() : std::string();
    }

    static std::string ChildPath(const std::string& parentPath, const std::string& name) {
        return parentPath.empty() ? name : parentPath + "/" + name;
    }

    std::unique_ptr<Node> CopyOf(const std::string& name) const {
        // A model is a template too, so the ending of the name decides how it is read.
        const auto asset = mAssets ? mAssets(name, typeid(Asset)) : nullptr;
        const auto source = std::dynamic_pointer_cast<Template>(asset);
        // The copy takes the place of a single node, so a scene with several roots cannot be used.
        // Without an asset source, or when the asset is no template, `source` is null and ends
        // here too.
        if (!source || source->Roots().size() != 1) throw Misfit("there is no template " + name + " with one root");
        Copier copier;
        auto copy = copier.Copy(source->Root());
        copier.Connect();
        return copy;
    }

    // Used both for new nodes and for children that a template brought. Each part has its own At,
    // so a bad position does not hold back the scale.
    void ReadParts(Node& node, const Json& json, const std::string& here) {
        for (const auto& [key, value] : json.items())
            if (key != "children")
                At(here + "." + key, [&, &key = key, &value = value] { ReadPart(node, key, value, here); });
        // After the layer, which holds for all that a template has brought but for no new children.
        if (const auto children = json.find("children"); children != json.end())
            At(here + ".children", [&] { ReadChildren(node, *children, here); });
    }

    void ReadPart(Node& node, const std::string& key, const Json& value, const std::string& here) {
        if (key == "template") return;  // read already
        if (key == "name") {
            const auto path = value.get<std::string>();
            // A child that was matched by its path has that path as its name, and must not be
            // renamed to it: Frame/Hinge sets Hinge. Without a slash rfind gives npos, and npos +
            // 1 is 0, so the whole text is taken.
            return node.SetName(path.substr(path.rfind('/') + 1));
        }
        if (key == "active") return node.SetActive(value.get<bool>());
        if (key == "layer") return node.SetLayerBelow(Layer(value));
        if (key == "tag") return node.SetTag(value.get<std::string>());
        if (key == "position") return node.SetLocalPosition(Vector3(value));
        if (key == "rotation") return node.SetLocalEuler(Vector3(value));
        if (key == "scale") return node.SetLocalScale(Vector3(value));
        if (key != "components") throw Misfit("a node has no such part");
        // A copy, made before the first entry is read, so components added by this list are not in
        // it. If the template brought one Collider and the JSON lists two, the first entry changes
        // it and the second adds another.
        std::vector<Ref<Component>> known = node.Components();
        for (const Json& component : Listed(value)) At(here, [&] { ReadComponent(node, component, here, known); });
    }

    /// Changes the children that came with a template, and makes the others.
    void ReadChildren(Node& node, const Json& children, const std::string& here) {
        // New children wait here until the list is read, so a later entry does not match a new
        // sibling by its name. Two new children may thus bear the same name.
        std::vector<std::unique_ptr<Node>> added;
        for (const Json& child : Listed(children))
            At(here, [&] {
                // A child with a template of its own is not matched by its name with those that
                // exist; it is meant as a new one.
                const std::string path = child.is_object() && !child.contains("template") ? NameOf(child) : "";
                if (const Ref<Node> known = node.FindPath(path))
                    ReadParts(*known, child, here + "/" + path);
                else
                    added.push_back(ReadNode(child, here));
            });
        for (auto& child : added) node.AddPart(std::move(child));
    }

    /// `known` are the components that came with a template and were not named yet.
    void ReadComponent(Node& node, const Json& json, const std::string& here, std::vector<Ref<Component>>& known) {
        if (!json.is_object() || json.size() != 1) throw Misfit("a component is written {\"Type\": {fields}}");
        const std::string name = json.begin().key();
        const TypeInfo* type = Types::All().Find(name);
        if (!type || !type->makeComponent) throw Misfit("there is no component type " + name);
        // Of gives the exact type of the component, so one of a derived type does not match an
        // entry for its base.
        const auto own =
            std::ranges::find_if(known, [&](Ref<Component> component) { return Types::All().Of(*component) == type; });
        const Ref<Component> component = own == known.end() ? node.Add(*type) : *own;
        // Taken off the list so that the next entry of this type finds the next component or makes
        // a new one. The reference was copied out before, as erasing ends the use of `own`.
        if (own != known.end()) known.erase(own);
        // Keeps the address of the fields inside the JSON, not a copy of them.
        mWaiting.push_back({type, component.Get(), &json.begin().value(), here + "." + name});
    }

    // A number is checked only by SetInteger, not against the enumerators, so it also works for a
    // type that is not registered. A name needs the registered enumerators; those passed on the
    // way are collected for the message.
    static void ReadEnumeration(const ValueType& type, void* value, const Json& json) {
        const TypeInfo* info = Types::All().Find(type.type);
        if (json.is_number_integer()) {
            if (!type.SetInteger(value, json.get<std::int64_t>())) throw Misfit("there is no value " + json.dump());
            return;
        }
        const auto name = json.get<std::string>();
        std::string known;
        if (info)
            for (const Enumerator& enumerator : info->enumerators) {
                if (enumerator.name == name) {
                    type.SetInteger(value, enumerator.value);
                    return;
                }
                known += (known.empty() ? ", only " : " ") + enumerator.name;
            }
        throw Misfit("there is no value " + name + known);
    }

    // The number after # counts from 0 among the components that the field accepts. Door/Hinge#2
    // splits into the path Door/Hinge and 2; no number, or one that cannot be read, means 0.
    void ReadReference(const ValueType& type, void* value, const Json& json) {
        if (json.is_null()) {
            *static_cast<RefBase*>(value) = RefBase();
            return;
        }
        std::string path = json.get<std::string>();
        std::int64_t number = 0;
        if (const auto mark = path.rfind('#'); mark != std::string::npos) {
            number = ParseInteger(path.substr(mark + 1)).value_or(0);
            path.resize(mark);
        }
        // The roots are missing while an asset is read, and for ReadRecord and ReadValue
        // throughout.
        if (mRoots.empty()) throw Misfit("only the components of a template can name a node");
        Node* node = FindNode(path);
        if (!node) throw Misfit("there is no node " + path);
        // The node itself comes before its components, and the number plays no part when the field
        // accepts nodes.
        if (type.accepts(*node)) {
            *static_cast<RefBase*>(value) = RefBase(node);
            return;
        }
        // The number falls only at components that are accepted, because && stops before it at
        // others. For #2 it is 2, then 1, then 0 at the third match, which is taken.
        for (Ref<Component> component : node->Components())
            if (type.accepts(*component) && number-- == 0) {
                *static_cast<RefBase*>(value) = component;
                return;
            }
        throw Misfit("the node " + path + " has no component of the wanted kind");
    }

    // The first root with the name decides, even if the rest of the path is not found below it.
    // For Door/Hinge it finds the root Door and asks it for Hinge; a path without a slash names
    // the root itself.
    Node* FindNode(const std::string& path) const {
        const auto slash = path.find('/');
        for (Node* root : mRoots)
            if (root->Name() == path.substr(0, slash))
                return slash == std::string::npos ? root : root->FindPath(path.substr(slash + 1)).Get();
        return nullptr;
    }

    /// By its name, or written in place.
    void ReadShared(const ValueType& type, void* value, const Json& json, const std::string& place) {
        if (json.is_object()) {
            // share returns false when the asset is not of the kind that the field holds.
            if (!type.share(value, ReadAsset(json, place)))
                throw Misfit(json.begin().key() + " is not of the wanted kind");
            return;
        }
        // Null leaves `asset` null without asking the source, and share is then given no asset.
        const std::string name = json.is_null() ? "" : json.get<std::string>();
        std::shared_ptr<Asset> asset;
        if (!name.empty()) {
            if (mAssets) asset = mAssets(name, type.target);
            if (!asset) throw Misfit("there is no asset " + name);
        }
        if (!type.share(value, std::move(asset))) throw Misfit("the asset " + name + " is of another kind");
    }

    void ReadList(const ValueType& type, void* value, const Json& json, const std::string& place) {
        if (!json.is_array()) throw Misfit("needs a list");
        const CollectionType& list = *type.collection;
        // What can be resized takes the length of the JSON. What cannot has a fixed count: fewer
        // elements are allowed and the rest keep their values, while more are refused before
        // anything is written.
        if (list.resize)
            list.resize(value, json.size());
        else if (json.size() > list.count(value))
            throw Misfit("holds only " + std::to_string(list.count(value)));
        for (std::size_t i = 0; i < json.size(); ++i) {
            const std::string element = place + "[" + std::to_string(i) + "]";
            At(element, [&] { ReadInto(list.element(), list.at(value, i), json[i], element); });
        }
    }

    // The map is not emptied first, so entries join those it already has.
    void ReadMap(const ValueType& type, void* value, const Json& json, const std::string& place) {
        if (!json.is_object()) throw Misfit("needs an object");
        const CollectionType& map = *type.collection;
        const ValueType& keyType = map.key();
        for (const auto& [name, entry] : json.items()) {
            const std::string here = place + "." + name;
            At(here, [&, &name = name, &entry = entry] {
                // The key is made as an object of the map's own key type. The pointer destroys it
                // also when ReadInto throws.
                const std::unique_ptr<void, void (*)(void*)> key(keyType.create(), keyType.destroy);
                const auto number = ParseInteger(name);
                // JSON keys are always text, so "5" is turned into the number 5 for keys that are
                // not text. In a map with text keys it stays "5".
                ReadInto(keyType, key.get(), number && keyType.kind != ValueKind::Text ? Json(*number) : Json(name),
                         here);
                // The key goes in before its value is read, so an entry whose value does not fit
                // is logged but stays in the map.
                ReadInto(map.element(), map.insert(value, key.get()), entry, here);
            });
        }
    }

    std::string mFile;
    AssetSource mAssets;
    std::vector<Waiting> mWaiting;
    std::vector<Node*> mRoots;
};

}  // namespace

// Defined here and not in the header, where Node is only declared: destroying the unique_ptrs
// needs the whole type.
Template::Template() = default;
Template::~Template() = default;
Template::Template(std::unique_ptr<Node> root) {
    AddRoot(std::move(root));
}

const Node& Template::Root() const {
    if (mRoots.empty()) throw MissingReference();
    return *mRoots.front();
}

// The pointers are borrowed and hold only as long as the template does.
std::vector<const Node*> Template::Roots() const {
    std::vector<const Node*> roots;
    for (const auto& root : mRoots) roots.push_back(root.get());
    return roots;
}

void Template::AddRoot(std::unique_ptr<Node> root) {
    mRoots.push_back(std::move(root));
}

std::shared_ptr<Template> ReadTemplate(const std::shared_ptr<const Json>& json, const std::string& file,
                                       const AssetSource& assets) {
    if (!json) return nullptr;
    Reader reader(file, assets);
    auto made = std::make_shared<Template>();
    made->SetAssetName(file);
    std::vector<Node*> roots;
    const auto readRoot = [&](const Json& tree) {
        auto root = reader.ReadNode(tree, "");
        // The pointer stays good after the move, since only the ownership passes to the template.
        roots.push_back(root.get());
        made->AddRoot(std::move(root));
    };
    const bool isScene = json->is_object() && json->contains("roots");
    const bool isRead = reader.At("roots", [&] {
        // A single tree that cannot be read fails the outer step, and the result is null. In a
        // scene each root has its own At, so a bad one is dropped and the others load; only
        // "roots" that is no list gives null.
        if (!isScene) return readRoot(*json);
        for (const Json& root : Listed(json->at("roots"))) reader.At("roots", [&] { readRoot(root); });
    });
    reader.FillFields(roots);
    return isRead ? made : nullptr;
}

std::shared_ptr<Template> ReadTemplate(std::string_view json, const std::string& file, const AssetSource& assets) {
    return ReadTemplate(ParseJson(json, file), file, assets);
}

// Null when the type is unknown or the form is wrong. Single fields that do not fit are logged,
// and the asset is returned all the same.
std::shared_ptr<Asset> ReadRecord(const std::shared_ptr<const Json>& json, const std::string& file,
                                  const AssetSource& assets) {
    if (!json) return nullptr;
    Reader reader(file, assets);
    std::shared_ptr<Asset> asset;
    reader.At("record", [&] { asset = reader.ReadAsset(*json, ""); });
    if (asset) asset->SetAssetName(file);
    return asset;
}

std::shared_ptr<Asset> ReadRecord(std::string_view json, const std::string& file, const AssetSource& assets) {
    return ReadRecord(ParseJson(json, file), file, assets);
}

// `place` also stands in for the file in the log lines. There is no asset source here, so assets
// must be written in place. True may still come back when elements of a list, map or record were
// left out, as they are caught further in.
bool ReadValue(const Json& json, const ValueType& type, void* value, const std::string& place) {
    Reader reader(place, {});
    return reader.At("value", [&] { reader.ReadInto(type, value, json, place); });
}

}  // namespace engine
