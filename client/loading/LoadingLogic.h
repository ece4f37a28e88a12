#pragma once

#include <string>

#include "client/loading/CharacterShowcase.h"
#include "client/loading/Preloads.h"

namespace client {

/// The loading screen: a picture with a tip, or a character. Scripts show and hide it, and have it load what comes
/// next.
class LoadingLogic : public CharacterShowcase, public Preloads {
public:
    static inline engine::Ref<LoadingLogic> Instance;

    void ShowLoadingNormalMode(const std::string& picName, int dicId);
    /// `switchCharacter` also shows the buttons that change the character.
    void ShowLoadingCharacterMode(bool switchCharacter, const Character& character);
    void HideLoading();

protected:
    void OnCreate() override;

private:
    void ShowLoading(bool isCharacterMode);

    engine::Ref<engine::Node> Content;
    engine::Ref<engine::Node> normalMode, characterMode;
    engine::Ref<engine::Node> progressBar, loadingTexture;
    engine::Ref<engine::WidgetTexture> loadingTex;
    engine::Ref<engine::WidgetLabel> loadingTip;
    engine::Ref<engine::Node> switchGroup;
    /// Short asset paths that the first fight loads and that are never let go.
    std::vector<std::string> InitFightResList;

    double DtLoadingShow = 0;

    BOOST_DESCRIBE_CLASS(LoadingLogic, (CharacterShowcase), (), (),
                         (Content, normalMode, characterMode, progressBar, loadingTexture, loadingTex, loadingTip,
                          switchGroup, InitFightResList))
};

}  // namespace client
