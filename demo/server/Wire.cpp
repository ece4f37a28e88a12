/*
 * Turns frames into bytes and back for the server's end of a connection, and does the same for
 * messages made of numbered fields. Incoming bytes go through BodySize for the four-byte header
 * and then through Read, which unpacks the body, walks it with a Source and deciphers the payload.
 * Write goes the other way: fields, cipher, compression, header. Both directions use the key that
 * WriteNewKey puts in mKey, so the order of calls on one codec matters. The numbers of a frame
 * start with the high byte, those of a message and the length in a compressed body with the low
 * one.
 */
#include "demo/server/Wire.h"

#include <lz4.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <bit>
#include <memory>
#include <stdexcept>

namespace demo {
namespace {

constexpr std::size_t HeaderSize = 4;
constexpr std::uint8_t CompressedMark = 0x40;
constexpr std::size_t LongestBody = 1 << 24;
constexpr std::size_t KeySize = 16;

/// Takes numbers from the front of a text.
struct Source {
    std::string_view rest;

    // The count may come straight from the input, so it is compared with what is left before
    // anything is cut off. The result is a view into the text that the Source was made from and
    // lasts no longer than that text.
    std::string_view Take(std::size_t count) {
        if (count > rest.size()) throw std::runtime_error("The frame ends too early.");
        const std::string_view taken = rest.substr(0, count);
        rest.remove_prefix(count);
        return taken;
    }
    // High byte first: the bytes 1 and 44 give 1 * 256 + 44 = 300. The result has room for eight
    // bytes.
    std::uint64_t Number(int bytes) {
        std::uint64_t value = 0;
        for (const char byte : Take(static_cast<std::size_t>(bytes)))
            value = value * 256 + static_cast<unsigned char>(byte);
        return value;
    }
    // A tag of 1, 2, 3 or 4 says that 1, 2, 4 or 8 bytes of number follow.
    std::uint64_t Sized() {
        const std::uint64_t tag = Number(1);
        if (tag < 1 || tag > 4) throw std::runtime_error("A number has an unknown size.");
        return Number(1 << (tag - 1));
    }
    // Seven bits per byte, the lowest first, and 128 added while more follow: 172 and 2 give 44 +
    // (2 << 7) = 300. The shift ends the loop after ten bytes.
    std::uint64_t Varint() {
        std::uint64_t value = 0;
        for (int shift = 0; shift < 64; shift += 7) {
            const std::uint64_t byte = Number(1);
            value |= (byte & 127) << shift;
            if (byte < 128) return value;
        }
        throw std::runtime_error("A number does not end.");
    }
};

void Append(std::string& out, std::uint64_t value, int bytes) {
    for (int i = bytes - 1; i >= 0; --i) out += static_cast<char>(value >> 8 * i);
}

// In front goes the length of the plain body, low byte first, unlike in Append. Decompress needs
// it to size its result and to tell a block from plain bytes.
std::string Compress(const std::string& body) {
    std::string out;
    for (int i = 0; i < 4; ++i) out += static_cast<char>(body.size() >> 8 * i);
    std::string block(static_cast<std::size_t>(LZ4_compressBound(static_cast<int>(body.size()))), '\0');
    const int size =
        LZ4_compress_default(body.data(), block.data(), static_cast<int>(body.size()), static_cast<int>(block.size()));
    block.resize(static_cast<std::size_t>(size));
    // A block that is no shorter would be taken for the plain bytes.
    return out + (block.size() < body.size() ? block : body);
}

std::string Decompress(const std::string& wrapper) {
    if (wrapper.size() < 4) throw std::runtime_error("A compressed body has no length.");
    std::size_t size = 0;
    for (int i = 3; i >= 0; --i) size = size * 256 + static_cast<unsigned char>(wrapper[static_cast<std::size_t>(i)]);
    // The length is the only sign of what Compress stored: for a size of 200, 200 bytes behind the
    // length are plain and 150 are a block.
    if (wrapper.size() - 4 >= size) return wrapper.substr(4);
    // Four bytes can claim almost 4 GiB, so the limit is checked before the string is made. It
    // also keeps the size within the int that LZ4 takes.
    if (size > LongestBody) throw std::runtime_error("A compressed body is too long.");
    std::string body(size, '\0');
    if (LZ4_decompress_safe(wrapper.data() + 4, body.data(), static_cast<int>(wrapper.size() - 4),
                            static_cast<int>(size)) != static_cast<int>(size))
        throw std::runtime_error("A compressed body is damaged.");
    return body;
}

std::string WithHeader(const std::string& body) {
    // A body of 128 bytes goes out as it is, one of 129 is wrapped.
    const bool compressed = body.size() > 128;
    const std::string content = compressed ? Compress(body) : body;
    std::string out;
    Append(out, content.size(), 4);
    // The mark is set even if Compress kept the plain bytes, because its length still stands in
    // front of them.
    if (compressed) out[0] = static_cast<char>(out[0] | CompressedMark);
    return out + content;
}

}  // namespace

// The mark is one bit of the first byte: 40 00 00 10 means 16 bytes, compressed. The other high
// bits stay in the word, so a header that begins with 80 fails the check of the length.
std::size_t FrameCodec::BodySize(std::string_view header, bool& compressed) {
    std::uint64_t word = Source{header}.Number(HeaderSize);
    compressed = word & (std::uint64_t{CompressedMark} << 24);
    word &= ~(std::uint64_t{CompressedMark} << 24);
    if (word > LongestBody) throw std::runtime_error("A frame is too long.");
    return word;
}

Frame FrameCodec::Read(std::string body, bool compressed) {
    // The Source below looks into the body, so the body must have its final content before that.
    if (compressed) body = Decompress(body);
    Source source{body};
    const std::uint64_t present = source.Number(1);
    const std::uint64_t cipher = source.Number(1);
    if (cipher & 1) throw std::runtime_error("A client sends no keys.");
    if (cipher & 2) mIsKeyUsed = true;
    // After a frame with the bit 2, a plain payload is refused until WriteNewKey clears the flag.
    // Frames without a payload may still come without the bit.
    if (!(cipher & 2) && mIsKeyUsed && (present & 128)) throw std::runtime_error("The payload is not enciphered.");
    Frame frame;
    frame.type = static_cast<std::uint8_t>(source.Number(1));
    // The fields follow in the order of their bits. One whose bit is missing takes no bytes and
    // keeps its zero.
    if (present & 1) frame.service = static_cast<std::uint8_t>(source.Number(1));
    if (present & 2) frame.function = static_cast<std::uint32_t>(source.Number(4));
    if (present & 4) frame.packet = static_cast<std::uint32_t>(source.Number(4));
    if (present & 8) frame.error = static_cast<std::uint16_t>(source.Number(2));
    if (present & 16) frame.client = source.Sized();
    // This number and the list after it are read only to get past them; otherwise the payload
    // would be looked for in the wrong place.
    if (present & 32) source.Sized();
    if (present & 64)
        for (std::uint64_t left = source.Number(2); left > 0; --left) source.Sized();
    if (present & 128) {
        const std::string_view payload = source.Take(source.Number(4));
        frame.payload = cipher & 2 ? Cipher(payload, false) : std::string(payload);
    }
    if (!source.rest.empty()) throw std::runtime_error("Something follows the frame.");
    return frame;
}

// Fields that are zero are left out, and their missing bits tell the reader so. With only type 3
// and function 5 the body is 02 00 03 00 00 00 05, and the header 00 00 00 07.
std::string FrameCodec::Write(const Frame& frame) const {
    const bool enciphers = !mKey.empty() && !frame.payload.empty();
    std::string body;
    Append(body,
           (frame.service ? 1 : 0) | (frame.function ? 2 : 0) | (frame.packet ? 4 : 0) | (frame.error ? 8 : 0) |
               (frame.client ? 16 : 0) | (frame.payload.empty() ? 0 : 128),
           1);
    Append(body, enciphers ? 2 : 0, 1);
    Append(body, frame.type, 1);
    if (frame.service) Append(body, frame.service, 1);
    if (frame.function) Append(body, frame.function, 4);
    if (frame.packet) Append(body, frame.packet, 4);
    if (frame.error) Append(body, frame.error, 2);
    if (frame.client) {
        // The longest form serves every number.
        Append(body, 4, 1);
        Append(body, frame.client, 8);
    }
    if (!frame.payload.empty()) {
        const std::string payload = enciphers ? Cipher(frame.payload, true) : frame.payload;
        Append(body, payload.size(), 4);
        body += payload;
    }
    return WithHeader(body);
}

// The body is 0, 1, 2 and then the 32 random bytes: no optional fields, the bit for a key, type 2.
// With 35 bytes it is too short to be compressed.
std::string FrameCodec::WriteNewKey() {
    // Plain payloads are let in again, since the client cannot use the new key before this frame
    // reaches it.
    mIsKeyUsed = false;
    mKey.resize(2 * KeySize);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(mKey.data()), static_cast<int>(mKey.size())) != 1)
        throw std::runtime_error("There is no random key.");
    constexpr char keyFollows[] = {0, 1, 2};
    return WithHeader(std::string(keyFollows, sizeof keyFollows) + mKey);
}

// OpenSSL takes the direction as a flag, so both share this code. When deciphering, a payload that
// does not end in proper padding fails in the last step and throws.
std::string FrameCodec::Cipher(std::string_view payload, bool encipher) const {
    if (mKey.empty()) throw std::runtime_error("There is no key yet.");
    const auto* key = reinterpret_cast<const unsigned char*>(mKey.data());
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes: a payload of 16 grows to 32, and so does one of 20. The string
    // is cut to the true length at the end.
    std::string out(payload.size() + KeySize, '\0');
    auto* place = reinterpret_cast<unsigned char*>(out.data());
    int first = 0;
    int last = 0;
    if (!EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, key, key + KeySize, encipher) ||
        !EVP_CipherUpdate(context.get(), place, &first, reinterpret_cast<const unsigned char*>(payload.data()),
                          static_cast<int>(payload.size())) ||
        !EVP_CipherFinal_ex(context.get(), place + first, &last))
        throw std::runtime_error("The payload does not fit the key.");
    out.resize(static_cast<std::size_t>(first + last));
    return out;
}

namespace {

// Counterpart of Source::Varint: 300 becomes 300 % 128 + 128 = 172, then 2. Zero still takes one
// byte.
void AppendVarint(std::string& out, std::uint64_t value) {
    for (; value >= 128; value /= 128) out += static_cast<char>(value % 128 + 128);
    out += static_cast<char>(value);
}

}  // namespace

// The key before a value is the field times 8 plus its kind: field 3 gives 24 here, 29 in Real and
// 26 in Text.
MessageWriter& MessageWriter::Number(int field, std::uint64_t value) {
    AppendVarint(bytes, static_cast<std::uint64_t>(field) * 8);
    AppendVarint(bytes, value);
    return *this;
}

MessageWriter& MessageWriter::Real(int field, float value) {
    AppendVarint(bytes, static_cast<std::uint64_t>(field) * 8 + 5);
    for (int i = 0; i < 4; ++i) bytes += static_cast<char>(std::bit_cast<std::uint32_t>(value) >> 8 * i);
    return *this;
}

MessageWriter& MessageWriter::Text(int field, std::string_view value) {
    AppendVarint(bytes, static_cast<std::uint64_t>(field) * 8 + 2);
    AppendVarint(bytes, value.size());
    bytes += value;
    return *this;
}

// Kinds 1 and 5 are stepped over without being kept, so what Real writes cannot be read back here.
// A nested message lands among the texts and can be given to another MessageFields.
MessageFields::MessageFields(std::string_view bytes) {
    for (Source source{bytes}; !source.rest.empty();) {
        const std::uint64_t key = source.Varint();
        const int field = static_cast<int>(key / 8);
        switch (key % 8) {
            case 0:
                numbers[field] = source.Varint();
                break;
            case 1:
                source.Take(8);
                break;
            case 2:
                texts[field].emplace_back(source.Take(source.Varint()));
                break;
            case 5:
                source.Take(4);
                break;
            default:
                throw std::runtime_error("A field has an unknown kind.");
        }
    }
}

std::string MessageFields::Text(int field) const {
    const auto found = texts.find(field);
    // The constructor makes a list together with its first text, so back() has something to
    // return.
    return found == texts.end() ? "" : found->second.back();
}

std::uint64_t MessageFields::Number(int field) const {
    const auto found = numbers.find(field);
    return found == numbers.end() ? 0 : found->second;
}

}  // namespace demo
