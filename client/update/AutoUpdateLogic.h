#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/core/Define.h"
#include "client/loading/CharacterShowcase.h"
#include "client/resources/LoadTicket.h"
#include "client/update/UpdateView.h"
#include "client/update/Updater.h"

namespace engine {
class WidgetProgressBar;
}

namespace client {

/// The first window: it shows what the updater does, and a character while the archive loads. From the template
/// "UI2/AutoUpdate".
class AutoUpdateLogic : public CharacterShowcase, private UpdateView {
public:
    static inline engine::Ref<AutoUpdateLogic> Instance;

    /// Set right after the template is instantiated: whether the platform has started.
    bool sdkSuccess = false;
    /// That of its template.
    LoadTicket load;

    /// A question waits for the player.
    bool IsAsking() const { return static_cast<bool>(question.yesAction); }

    // The buttons.

    void onClickMessageBoxYes() { Close(question.yesAction); }
    void onClickMessageBoxNo() { Close(question.noAction); }
    void OnClickLeft() { ShowNext(-1); }
    void OnClickRight() { ShowNext(1); }

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    void MessageBox(UpdateQuestion question) override;
    void CloseMessageBox() override;
    void DisplayProgress(const std::string& info, float percent) override;
    void DisplayVersion(const std::string& version) override;
    void ShowBackground() override;
    void InitCharacterTips() override;
    void startup() override;

    void Close(std::function<void()> action);
    void ShowNext(int step);
    void SetLoadingView();

    Define::DirectoryType directoryType = Define::DirectoryType::Test;
    engine::Ref<engine::WidgetProgressBar> progress;
    engine::Ref<engine::WidgetLabel> progressInfo, percent, versionLabel;
    engine::Ref<engine::Node> messageBox, messageBoxYesNo, messageBoxYes;
    engine::Ref<engine::WidgetLabel> messageTitle, messageContent, messageYesTitle;
    engine::Ref<engine::Node> background;

    UpdateQuestion question;
    std::vector<int> loadingDataIDs;
    std::size_t curLoadingDataIndex = 0;
    Updater mUpdater{this, *this};

    BOOST_DESCRIBE_CLASS(AutoUpdateLogic, (CharacterShowcase),
                         (sdkSuccess, onClickMessageBoxYes, onClickMessageBoxNo, OnClickLeft, OnClickRight), (),
                         (directoryType, progress, progressInfo, percent, versionLabel, messageBox, messageBoxYesNo,
                          messageBoxYes, messageTitle, messageContent, messageYesTitle, background))
};

}  // namespace client
