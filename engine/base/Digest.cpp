/*
 * Computes MD5 sums as hexadecimal text through OpenSSL. Md5 owns one digest context that the
 * constructor starts, Add feeds and Text ends, so Text must be the last call on an object.
 * Md5OfFile opens a file and passes it to Md5Of, which feeds the sum in pieces of 64 KiB.
 */
#include "engine/base/Digest.h"

#include <openssl/evp.h>

#include <fstream>
#include <stdexcept>
#include <vector>

namespace engine {

Md5::Md5() : mContext(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
    if (!mContext || EVP_DigestInit_ex(mContext.get(), EVP_md5(), nullptr) != 1)
        throw std::runtime_error("There are no MD5 sums here.");
}

void Md5::Add(std::string_view bytes) {
    EVP_DigestUpdate(mContext.get(), bytes.data(), bytes.size());
}

std::string Md5::Text() {
    unsigned char sum[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_DigestFinal_ex(mContext.get(), sum, &length);
    std::string text;
    for (unsigned i = 0; i < length; ++i)
        for (const unsigned digit : {sum[i] >> 4, sum[i] & 15}) text += "0123456789abcdef"[digit];
    return text;
}

std::optional<std::string> Md5Of(std::istream& stream) {
    Md5 sum;
    std::vector<char> piece(1 << 16);
    // The last read usually comes up short and fails, yet leaves bytes behind: gcount brings them
    // into the sum.
    while (stream.read(piece.data(), static_cast<std::streamsize>(piece.size())) || stream.gcount() > 0)
        sum.Add({piece.data(), static_cast<std::size_t>(stream.gcount())});
    // The loop also ends on a read error, and then the sum would cover only a part.
    if (!stream.eof()) return std::nullopt;
    return sum.Text();
}

std::optional<std::string> Md5OfFile(const std::filesystem::path& file) {
    std::error_code error;
    if (std::filesystem::is_directory(file, error)) return std::nullopt;
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return std::nullopt;
    return Md5Of(stream);
}

}  // namespace engine
