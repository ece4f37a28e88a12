#pragma once

#include <string>
#include <string_view>

namespace client {

/// DES with cipher-block chaining, for what must stay readable to old peers. It protects nothing of value.
struct EncryptyAndDecryptyFromMD5 {
    /// Eight characters each. The deployment gives them.
    static inline std::string key;
    static inline std::string iv;

    /// Both throw when the key is not set, and for damaged input.
    static std::string Encrypty(std::string_view bytes);
    static std::string Decrypty(std::string_view bytes);
};

}  // namespace client
