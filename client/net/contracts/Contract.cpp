/*
 * Reads and writes protobuf messages by name, without generated classes. The descriptions are
 * parsed once from an embedded text, and a Contract pairs one of them with a list of values:
 * numbers, texts or nested contracts. Decode fills that list, the getters and setters work on it
 * by field name, and Encode turns it back into bytes. The list must stay sorted by field number,
 * because lookups search it by halves. Bad bytes throw BadBytes, while a wrong contract or field
 * name throws std::logic_error.
 */
#include "client/net/contracts/Contract.h"

#include <google/protobuf/compiler/parser.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/wire_format_lite.h>

#include <algorithm>
#include <bit>
#include <stdexcept>

#include "client/net/Bytes.h"

extern const char* const ContractDescriptions;

namespace client {
namespace {

namespace pb = google::protobuf;
using pb::internal::WireFormatLite;
using Field = pb::FieldDescriptor;

/// The kinds of values, as places in the variant.
constexpr std::size_t IsNumber = 0;
constexpr std::size_t IsText = 1;
constexpr std::size_t IsMessage = 2;

std::unique_ptr<pb::DescriptorPool> ReadDescriptions() {
    pb::io::ArrayInputStream text(ContractDescriptions,
                                  static_cast<int>(std::string_view(ContractDescriptions).size()));
    pb::io::Tokenizer tokens(&text, nullptr);
    pb::FileDescriptorProto file;
    // The parser does not set a file name, and the pool needs one to build the file.
    file.set_name("Contracts.proto");
    auto pool = std::make_unique<pb::DescriptorPool>();
    if (!pb::compiler::Parser().Parse(&tokens, &file) || !pool->BuildFile(file))
        throw std::logic_error("Contracts.proto has an error.");
    return pool;
}

// The first call builds the pool; calls from other threads wait until it is ready. It lives until
// the program ends, so contracts can point to its descriptors.
const pb::DescriptorPool& Descriptions() {
    static const std::unique_ptr<pb::DescriptorPool> pool = ReadDescriptions();
    return *pool;
}

const pb::Descriptor& FindClass(std::string_view name) {
    const pb::Descriptor* type = Descriptions().FindMessageTypeByName(std::string(name));
    if (!type) throw std::logic_error("There is no contract " + std::string(name));
    return *type;
}

// Gives the wire type of a single element. Repeated numbers therefore carry a tag before each
// element, and a packed list is refused as damaged. The cast works because both enumerations
// number the types alike.
WireFormatLite::WireType WireTypeOf(const Field& field) {
    return WireFormatLite::WireTypeForFieldType(static_cast<WireFormatLite::FieldType>(field.type()));
}

// Strings and bytes both count as text; enumerations, booleans and floats count as numbers.
std::size_t KindOf(const Field& field) {
    if (field.type() == Field::TYPE_MESSAGE) return IsMessage;
    return WireTypeOf(field) == WireFormatLite::WIRETYPE_LENGTH_DELIMITED ? IsText : IsNumber;
}

/// Cuts a number to the size of its field; a negative one travels as 64 bits.
std::uint64_t Fit(const Field& field, std::uint64_t number) {
    switch (field.type()) {
        case Field::TYPE_INT32:
            // Cuts to 32 bits and extends the sign again: 4294967295 becomes -1, which is 64 one
            // bits and takes ten bytes as a varint.
            return static_cast<std::uint64_t>(std::int64_t{static_cast<std::int32_t>(number)});
        case Field::TYPE_UINT32:
            // Drops the upper half: 4294967596 becomes 300.
            return static_cast<std::uint32_t>(number);
        case Field::TYPE_BOOL:
            return number != 0;
        default:
            return number;
    }
}

void Require(bool good) {
    if (!good) throw BadBytes("The message is damaged.");
}

// Reads a length and gives a view of that many bytes without copying. The stream must read from
// the start of the same bytes, as its position serves as an index into them.
std::string_view ReadBlock(pb::io::CodedInputStream& in, std::string_view bytes) {
    std::uint32_t length = 0;
    Require(in.ReadVarint32(&length));
    const auto start = static_cast<std::size_t>(in.CurrentPosition());
    // Compares with what is left: of 10 bytes with the block starting at 4, a length of 7 exceeds
    // the remaining 6 and is refused. The check also keeps the cast to int in range.
    Require(length <= bytes.size() - start && in.Skip(static_cast<int>(length)));
    return bytes.substr(start, length);
}

std::uint64_t ReadNumber(const Field& field, pb::io::CodedInputStream& in) {
    std::uint64_t number = 0;
    std::uint32_t fixed = 0;
    if (WireTypeOf(field) == WireFormatLite::WIRETYPE_VARINT) {
        Require(in.ReadVarint64(&number));
        return Fit(field, number);
    }
    // What is no varint is taken as four bytes. A float stays here as its bit pattern, which Real
    // turns back into a value.
    Require(in.ReadLittleEndian32(&fixed));
    return fixed;
}

/// The key and the value of a map's entry are always written.
bool IsAlwaysWritten(const Field& field) {
    // Elements of a repeated field are written even when they are 0 or empty; otherwise later ones
    // would move forward.
    return field.is_required() || field.is_repeated() || field.containing_type()->options().map_entry();
}

}  // namespace

// Calling this ahead is optional; it spares the first contract the parsing.
void Contract::Prepare() {
    Descriptions();
}

Contract::Contract(std::string_view className) : Contract(FindClass(className)) {}
Contract::Contract(Contract&&) noexcept = default;
Contract& Contract::operator=(Contract&&) noexcept = default;
Contract::~Contract() = default;

Contract Contract::Decode(std::string_view className, std::string_view bytes) {
    return Read(FindClass(className), bytes);
}

// Calls itself for nested messages, which get a stream of their own, so that positions count from
// the start of the nested bytes.
Contract Contract::Read(const Descriptor& type, std::string_view bytes) {
    Contract contract(type);
    pb::io::CodedInputStream in(reinterpret_cast<const std::uint8_t*>(bytes.data()), static_cast<int>(bytes.size()));
    std::size_t start = 0;
    // start marks where the current field begins, its tag included.
    for (; start < bytes.size(); start = static_cast<std::size_t>(in.CurrentPosition())) {
        const std::uint32_t tag = in.ReadTag();
        // ReadTag gives 0 for a tag that cannot be read or is invalid; the end of the bytes has
        // already stopped the loop.
        Require(tag != 0);
        const Field* field = type.FindFieldByNumber(WireFormatLite::GetTagFieldNumber(tag));
        if (!field) {
            Require(WireFormatLite::SkipField(&in, tag));
            // Keeps a field that the contract does not know, tag and all, so that Encode can
            // return it unchanged.
            contract.mUndeclared += bytes.substr(start, static_cast<std::size_t>(in.CurrentPosition()) - start);
            continue;
        }
        // A known field number with another wire type means damage, since its value could not be
        // read as declared.
        Require(WireFormatLite::GetTagWireType(tag) == WireTypeOf(*field));
        Item& item = contract.mItems.emplace_back(Item{field->number(), {}});
        const std::size_t kind = KindOf(*field);
        if (kind == IsNumber)
            item.value = ReadNumber(*field, in);
        else if (kind == IsText)
            item.value = std::string(ReadBlock(in, bytes));
        else
            item.value = std::make_unique<Contract>(Read(*field->message_type(), ReadBlock(in, bytes)));
    }
    // The sort must be stable: elements of a repeated field keep their order, and of a single
    // field that came twice the last stays last, which is the one that Get and Encode use.
    std::ranges::stable_sort(contract.mItems, {}, &Item::number);
    return contract;
}

std::string Contract::Encode() const {
    std::string bytes;
    pb::io::StringOutputStream stream(&bytes);
    pb::io::CodedOutputStream out(&stream);

    // Writes one tag and value. Numbers follow the wire type; texts and nested messages follow
    // their length.
    const auto write = [&out](const Field& field, const Value& value) {
        const auto wireType = WireTypeOf(field);
        out.WriteTag(WireFormatLite::MakeTag(field.number(), wireType));
        if (const auto* number = std::get_if<IsNumber>(&value)) {
            if (wireType == WireFormatLite::WIRETYPE_VARINT)
                out.WriteVarint64(*number);
            else
                out.WriteLittleEndian32(static_cast<std::uint32_t>(*number));
            return;
        }
        const auto* message = std::get_if<IsMessage>(&value);
        // The nested message is encoded first because its length goes before it. Three nested
        // bytes in field 2 give the tag 12 in hexadecimal, the length 03 and then the three bytes.
        const std::string nested = message ? (*message)->Encode() : std::string();
        const std::string& block = message ? nested : std::get<IsText>(value);
        out.WriteVarint32(static_cast<std::uint32_t>(block.size()));
        out.WriteString(block);
    };
    // Zero numbers and empty strings may be left out. Empty bytes fields and nested messages do
    // not count as default, so they are written whenever they are set.
    const auto isDefault = [](const Field& field, const Value& value) {
        if (const auto* number = std::get_if<IsNumber>(&value)) return *number == 0;
        return field.type() == Field::TYPE_STRING && std::get<IsText>(value).empty();
    };

    // Fields go out in the order in which the contract declares them, which may differ from the
    // order of their numbers.
    for (int i = 0; i < mType->field_count(); ++i) {
        const Field& field = *mType->field(i);
        auto values = std::ranges::equal_range(mItems, field.number(), {}, &Item::number);
        // A required number, or one in a map's entry, that was not set goes out as 0. Missing
        // texts and messages are not filled in.
        if (values.empty() && !field.is_repeated() && IsAlwaysWritten(field) && KindOf(field) == IsNumber)
            write(field, std::uint64_t{0});
        // Narrows a single field to its last value, so that a duplicate from the decoded bytes is
        // not passed on.
        if (!values.empty() && !field.is_repeated()) values = {std::prev(values.end()), values.end()};
        for (const Item& item : values)
            if (IsAlwaysWritten(field) || !isDefault(field, item.value)) write(field, item.value);
    }
    out.WriteString(mUndeclared);
    // The stream enlarges the string ahead of the writing. Trim cuts it to what was written, and
    // must come before the return.
    out.Trim();
    return bytes;
}

// Checks name and kind together, so the callers can take the matching alternative from the variant
// without a further test.
const Contract::Field& Contract::Find(std::string_view name, std::size_t kind) const {
    const Field* field = mType->FindFieldByName(std::string(name));
    if (!field || KindOf(*field) != kind)
        throw std::logic_error(mType->name() + " has no such field: " + std::string(name));
    return *field;
}

// Ignores the index for a single field. Gives null when the value is missing or the index lies
// past the last element.
const Contract::Value* Contract::Get(const Field& field, std::size_t index) const {
    const auto values = std::ranges::equal_range(mItems, field.number(), {}, &Item::number);
    if (!field.is_repeated()) return values.empty() ? nullptr : &values.back().value;
    return index < values.size() ? &values[static_cast<std::ptrdiff_t>(index)].value : nullptr;
}

// Replaces the value of a single field but appends to a repeated one. Inserting behind the last
// equal number keeps the list sorted and the elements in order. The reference holds until the list
// next changes.
Contract::Value& Contract::Set(const Field& field, Value value) {
    if (!field.is_repeated()) std::erase_if(mItems, [&](const Item& item) { return item.number == field.number(); });
    const auto end = std::ranges::upper_bound(mItems, field.number(), {}, &Item::number);
    return mItems.insert(end, Item{field.number(), std::move(value)})->value;
}

// Works for fields of all three kinds. A single field counts as 0 or 1, even if it came twice in
// the bytes.
std::size_t Contract::Count(std::string_view field) const {
    const Field* found = mType->FindFieldByName(std::string(field));
    if (!found) throw std::logic_error(mType->name() + " has no field " + std::string(field));
    const std::size_t count = std::ranges::equal_range(mItems, found->number(), {}, &Item::number).size();
    return found->is_repeated() ? count : std::min<std::size_t>(count, 1);
}

// A missing value reads as 0. Unsigned 64-bit values above the signed range come out negative;
// casting back to unsigned restores them.
std::int64_t Contract::Number(std::string_view field, std::size_t index) const {
    const Value* value = Get(Find(field, IsNumber), index);
    return value ? static_cast<std::int64_t>(std::get<IsNumber>(*value)) : 0;
}

float Contract::Real(std::string_view field, std::size_t index) const {
    // Reinterprets the low 32 bits: 1065353216, which is 3F800000 in hexadecimal, gives 1.0.
    return std::bit_cast<float>(static_cast<std::uint32_t>(Number(field, index)));
}

const std::string& Contract::Text(std::string_view field, std::size_t index) const {
    // Gives the returned reference something lasting to refer to when the field is missing.
    static const std::string nothing;
    const Value* value = Get(Find(field, IsText), index);
    return value ? std::get<IsText>(*value) : nothing;
}

const Contract* Contract::Message(std::string_view field, std::size_t index) const {
    const Value* value = Get(Find(field, IsMessage), index);
    return value ? std::get<IsMessage>(*value).get() : nullptr;
}

void Contract::SetNumber(std::string_view field, std::int64_t value) {
    const Field& found = Find(field, IsNumber);
    // Fit runs here as in ReadNumber, so a stored number has the size of its field whether it was
    // set or decoded.
    Set(found, Fit(found, static_cast<std::uint64_t>(value)));
}

void Contract::SetReal(std::string_view field, float value) {
    SetNumber(field, std::bit_cast<std::uint32_t>(value));
}

void Contract::SetText(std::string_view field, std::string value) {
    Set(Find(field, IsText), std::move(value));
}

// Gives the nested message for editing: the existing one of a single field, or a new element of a
// repeated one. The message has its own place on the heap, so the reference survives changes to
// other fields.
Contract& Contract::SetMessage(std::string_view field) {
    const Field& found = Find(field, IsMessage);
    if (!found.is_repeated())
        if (const Value* value = Get(found, 0)) return *std::get<IsMessage>(*value);
    return *std::get<IsMessage>(Set(found, std::unique_ptr<Contract>(new Contract(*found.message_type()))));
}

}  // namespace client
