/*
 * Keeps a material's own keywords and its disabled passes as lists of distinct words, and turns
 * keywords into shader bits only when asked. ActiveKeywords caches those bits beside the version
 * of the global keywords; a new shader or a keyword change sets the remembered version back to 0
 * to discard them. ColdPass adds further keywords and searches the enabled passes for one not
 * compiled.
 */
#include "engine/render/Material.h"

#include <algorithm>

#include "engine/render/RenderDevice.h"

namespace engine {
namespace {

void SetListed(std::vector<std::string>& list, const std::string& word, bool listed) {
    const auto place = std::find(list.begin(), list.end(), word);
    // Stops when the list is already as wanted, so a word stands in it once at most and erase
    // never gets the end.
    if (listed == (place != list.end())) return;
    if (listed)
        list.push_back(word);
    else
        list.erase(place);
}

bool IsListed(const std::vector<std::string>& list, std::string_view word) {
    return std::find(list.begin(), list.end(), word) != list.end();
}

}  // namespace

void Material::SetShader(std::shared_ptr<Shader> shader) {
    mShader = std::move(shader);
    // The cached bits are those of the old shader.
    mKeywordVersion = 0;
    MarkChanged();
}

bool Material::HasProperty(PropertyId id) const {
    if (FindOwn(id)) return true;
    if (!mShader) return false;
    const auto& declared = mShader->Properties();
    return std::find(declared.begin(), declared.end(), id) != declared.end();
}

void Material::SetKeyword(const std::string& keyword, bool on) {
    SetListed(mKeywords, keyword, on);
    mKeywordVersion = 0;
}

bool Material::HasKeyword(std::string_view keyword) const {
    return IsListed(mKeywords, keyword);
}

KeywordBits Material::ActiveKeywords() const {
    if (mShader && mKeywordVersion != GlobalKeywordVersion()) {
        mKeywordBits = mShader->BitsOf(mKeywords) | mShader->BitsOf(AllGlobalKeywords());
        mKeywordVersion = GlobalKeywordVersion();
    }
    return mKeywordBits;
}

void Material::SetPassEnabled(const std::string& tag, bool enabled) {
    // The list names what is off, so a tag never mentioned counts as enabled.
    SetListed(mDisabledPasses, tag, !enabled);
}
bool Material::IsPassEnabled(std::string_view tag) const {
    return !IsListed(mDisabledPasses, tag);
}

std::optional<int> Material::ColdPass(VertexForm form, const std::vector<std::string>& more) const {
    const RenderDevice* device = RenderDevice::Find();
    if (!device || !device->Draws() || !mShader) return std::nullopt;
    const auto& passes = mShader->Passes();
    const KeywordBits keywords = ActiveKeywords() | mShader->BitsOf(more);
    for (int pass = 0; pass < static_cast<int>(passes.size()); ++pass)
        if (IsPassEnabled(passes[static_cast<std::size_t>(pass)].tag) && !mShader->IsCompiled(pass, keywords, form))
            return pass;
    return std::nullopt;
}

}  // namespace engine
