/*
 * Enciphers and deciphers payloads with one key and vector that the whole process shares.
 * MessageFrame::Deserialize stores a pair through setKeyChain, ClientBase clears it for each new
 * connection, and both directions of CBC go through Transform. Until a pair is stored, bytes pass
 * unchanged, so callers that must tell the difference ask isCanUse first.
 */
#include "client/net/Cipher.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <algorithm>
#include <memory>
#include <new>

#include "client/net/Bytes.h"

namespace client {
namespace {

std::string Transform(std::string_view bytes, const unsigned char* key, const unsigned char* iv, bool encipher) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  &EVP_CIPHER_CTX_free);
    if (!context) throw std::bad_alloc();
    // Padding adds 1 to 16 bytes, so one spare block is enough: 16 bytes become 32, and so do 20.
    // The real length is set at the end.
    std::string result(bytes.size() + CBCKeyChain::KeySize, '\0');
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    int begun = 0;
    int ended = 0;
    const bool done = EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, key, iv, encipher) &&
                      EVP_CipherUpdate(context.get(), out, &begun, reinterpret_cast<const unsigned char*>(bytes.data()),
                                       static_cast<int>(bytes.size())) &&
                      EVP_CipherFinal_ex(context.get(), out + begun, &ended);
    if (!done) throw BadBytes("The payload does not fit the key.");
    result.resize(static_cast<std::size_t>(begun + ended));
    return result;
}

}  // namespace

void CBCKeyChain::Clear() {
    // A plain fill could be optimized away; this one is not.
    OPENSSL_cleanse(mKey.data(), mKey.size());
    OPENSSL_cleanse(mIV.data(), mIV.size());
    mUsable = false;
}

void CBCKeyChain::setKeyChain(std::string_view key, std::string_view iv) {
    // Both sizes are checked before either is copied, so a refused pair leaves the former one
    // whole.
    if (key.size() != KeySize || iv.size() != KeySize) throw BadBytes("A key or vector has the wrong size.");
    std::ranges::copy(key, mKey.begin());
    std::ranges::copy(iv, mIV.begin());
    mUsable = true;
}

std::string CBC::Encryption(std::string_view message) {
    if (!CBCKeyChain::isCanUse()) return std::string(message);
    return Transform(message, CBCKeyChain::mKey.data(), CBCKeyChain::mIV.data(), true);
}

std::string CBC::Deciphering(std::string_view bytes) {
    if (!CBCKeyChain::isCanUse()) return std::string(bytes);
    return Transform(bytes, CBCKeyChain::mKey.data(), CBCKeyChain::mIV.data(), false);
}

}  // namespace client
