#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace google::protobuf {
class Descriptor;
class FieldDescriptor;
}  // namespace google::protobuf

namespace client {

/// A message of a class that Contracts.proto describes:
///
///     Contract item("ChatMessageItem");
///     item.SetNumber("Id", 7);
///     frame.Data = item.Encode();
///
/// Fields are named as in the description; a name that the class lacks, or of another kind, throws std::logic_error.
/// Fields that the description lacks are kept as they came, and written again.
class Contract {
public:
    /// Reads the descriptions, on any thread. The first message would do it, too, and take ten milliseconds.
    static void Prepare();
    /// A new one: numbers 0, everything else absent or empty.
    explicit Contract(std::string_view className);
    /// Throws BadBytes for what is no message of that class.
    static Contract Decode(std::string_view className, std::string_view bytes);
    std::string Encode() const;

    Contract(Contract&&) noexcept;
    Contract& operator=(Contract&&) noexcept;
    ~Contract();

    /// How many a list or a map has; for another field, whether there is a value.
    std::size_t Count(std::string_view field) const;

    /// The value, or the one at a place in a list. Whole numbers and booleans.
    std::int64_t Number(std::string_view field, std::size_t index = 0) const;
    float Real(std::string_view field, std::size_t index = 0) const;
    /// Text and bytes.
    const std::string& Text(std::string_view field, std::size_t index = 0) const;
    /// Null where there is none. An entry of a map is a message with the fields "key" and "value".
    const Contract* Message(std::string_view field, std::size_t index = 0) const;

    /// Sets the value, or adds one to a list.
    void SetNumber(std::string_view field, std::int64_t value);
    void SetReal(std::string_view field, float value);
    void SetText(std::string_view field, std::string value);
    /// Gives the message to fill: a new one in a list, else the one that is there or a new one.
    Contract& SetMessage(std::string_view field);

private:
    using Descriptor = google::protobuf::Descriptor;
    using Field = google::protobuf::FieldDescriptor;
    /// Numbers are kept as they travel.
    using Value = std::variant<std::uint64_t, std::string, std::unique_ptr<Contract>>;
    struct Item {
        int number;
        Value value;
    };

    explicit Contract(const Descriptor& type) : mType(&type) {}
    static Contract Read(const Descriptor& type, std::string_view bytes);
    /// Throws for a field that is missing or whose values are of another kind.
    const Field& Find(std::string_view name, std::size_t kind) const;
    const Value* Get(const Field& field, std::size_t index) const;
    Value& Set(const Field& field, Value value);

    const Descriptor* mType;
    /// By field number; those of a list in their order. Of a single field the last counts.
    std::vector<Item> mItems;
    std::string mUndeclared;
};

}  // namespace client
