/*
 * Encrypts and decrypts bytes with DES in CBC mode through OpenSSL. Both public functions call Run
 * and differ only in the direction they pass. The key and the vector are shared static fields that
 * must be set before the first call.
 */
#include "client/core/Encryption.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

namespace client {
namespace {

std::string Run(std::string_view input, bool encrypt) {
    using Setting = EncryptyAndDecryptyFromMD5;
    if (Setting::key.size() != 8 || Setting::iv.size() != 8) throw std::runtime_error("No cipher key is set.");
    // The library has no single DES, but triple DES with the same key three times is the same.
    const std::string key = Setting::key + Setting::key + Setting::key;
    const auto bytes = [](const auto& text) { return reinterpret_cast<const unsigned char*>(text.data()); };

    // The unique_ptr frees the context on the throwing path too.
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 8 bytes when encrypting, so 8 bytes become 16 and the extra block is
    // needed.
    std::string output(input.size() + 8, '\0');
    auto* to = reinterpret_cast<unsigned char*>(output.data());
    int written = 0, last = 0;
    // The direction flag is 1 for encrypting and 0 for decrypting. When decrypting, the final step
    // fails if the length is not a multiple of 8 or the padding is wrong.
    if (EVP_CipherInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, bytes(key), bytes(Setting::iv), encrypt) != 1 ||
        EVP_CipherUpdate(context.get(), to, &written, bytes(input), static_cast<int>(input.size())) != 1 ||
        EVP_CipherFinal_ex(context.get(), to + written, &last) != 1)
        throw std::runtime_error("The data does not fit the cipher.");
    // Cuts the buffer to what was written: 5 bytes get a buffer of 13 and encrypt to 8.
    output.resize(static_cast<std::size_t>(written + last));
    return output;
}

}  // namespace

std::string EncryptyAndDecryptyFromMD5::Encrypty(std::string_view bytes) {
    return Run(bytes, true);
}
std::string EncryptyAndDecryptyFromMD5::Decrypty(std::string_view bytes) {
    return Run(bytes, false);
}

}  // namespace client
