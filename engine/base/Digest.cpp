#include "engine/base/Digest.h"

#include <openssl/evp.h>

#include <fstream>
#include <memory>
#include <vector>

namespace engine {

std::optional<std::string> Md5Of(std::istream& stream) {
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> digest(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    if (!digest || EVP_DigestInit_ex(digest.get(), EVP_md5(), nullptr) != 1) return std::nullopt;
    std::vector<char> piece(1 << 16);
    while (stream.read(piece.data(), static_cast<std::streamsize>(piece.size())) || stream.gcount() > 0)
        EVP_DigestUpdate(digest.get(), piece.data(), static_cast<std::size_t>(stream.gcount()));
    unsigned char sum[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    if (!stream.eof() || EVP_DigestFinal_ex(digest.get(), sum, &length) != 1) return std::nullopt;
    std::string text;
    for (unsigned i = 0; i < length; ++i)
        for (const unsigned digit : {sum[i] >> 4, sum[i] & 15}) text += "0123456789abcdef"[digit];
    return text;
}

std::optional<std::string> Md5OfFile(const std::filesystem::path& file) {
    std::error_code error;
    if (std::filesystem::is_directory(file, error)) return std::nullopt;
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return std::nullopt;
    return Md5Of(stream);
}

}  // namespace engine
