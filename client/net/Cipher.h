#pragma once

#include <array>
#include <string>
#include <string_view>

namespace client {

/// The key with which payloads travel once the server has sent one. Every new connection starts without. It is never
/// logged or stored.
class CBCKeyChain {
public:
    static constexpr std::size_t KeySize = 16;

    static bool isCanUse() { return mUsable; }
    static void Clear();
    /// Key and vector have KeySize bytes; throws BadBytes otherwise.
    static void setKeyChain(std::string_view key, std::string_view iv);

private:
    friend struct CBC;
    using Key = std::array<unsigned char, KeySize>;
    static inline Key mKey{};
    static inline Key mIV{};
    static inline bool mUsable = false;
};

/// AES-128 in CBC mode with PKCS#7 padding. Every message starts anew from the same vector. Without a key, both give
/// back what they get.
struct CBC {
    static std::string Encryption(std::string_view message);
    /// Throws BadBytes when the padding is wrong.
    static std::string Deciphering(std::string_view bytes);
};

}  // namespace client
