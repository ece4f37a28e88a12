#pragma once

#include <filesystem>
#include <istream>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct evp_md_ctx_st;

namespace engine {

/// An MD5 sum over pieces.
class Md5 {
public:
    Md5();
    void Add(std::string_view bytes);
    /// Ends the sum: 32 lower-case hexadecimal digits.
    std::string Text();

private:
    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> mContext;
};

/// The MD5 sum of all that follows; empty when it cannot be read to its end. Reads in pieces.
std::optional<std::string> Md5Of(std::istream& stream);
std::optional<std::string> Md5OfFile(const std::filesystem::path& file);

}  // namespace engine
