/*
 * Asks fontconfig for the installed font closest to a family name, and returns its file and its
 * index in that file.
 */
#include "engine/platform/SystemFonts.h"

#include <fontconfig/fontconfig.h>

namespace engine {

SystemFont FindSystemFont(const std::string& family) {
    FcPattern* pattern = FcNameParse(reinterpret_cast<const FcChar8*>(family.c_str()));
    FcConfigSubstitute(nullptr, pattern, FcMatchPattern);
    FcDefaultSubstitute(pattern);
    SystemFont found;
    FcResult result;
    if (FcPattern* match = FcFontMatch(nullptr, pattern, &result)) {
        FcChar8* path = nullptr;
        // The string belongs to the match, so it is copied before the match is destroyed.
        if (FcPatternGetString(match, FC_FILE, 0, &path) == FcResultMatch) found.path = reinterpret_cast<char*>(path);
        FcPatternGetInteger(match, FC_INDEX, 0, &found.index);
        FcPatternDestroy(match);
    }
    FcPatternDestroy(pattern);
    return found;
}

}  // namespace engine
