#pragma once

#include <functional>
#include <string>

namespace client {

enum class MessageBoxType { MESSAGEBOX_YESNO = 1, MESSAGEBOX_YES = 2, MESSAGEBOX_NONE = 3 };

/// A question to the player. Each button closes the box before it acts.
struct UpdateQuestion {
    std::string title;
    std::string content;
    MessageBoxType type = MessageBoxType::MESSAGEBOX_NONE;
    std::function<void()> yesAction;
    std::function<void()> noAction;
    /// The text of a single button; unchanged when empty.
    std::string yesTitle;
};

/// The updater's screen.
class UpdateView {
public:
    virtual ~UpdateView() = default;

    /// Replaces the question before.
    virtual void MessageBox(UpdateQuestion question) = 0;
    virtual void CloseMessageBox() = 0;
    /// 0 to 1.
    virtual void DisplayProgress(const std::string& info, float percent) = 0;
    virtual void DisplayVersion(const std::string& version) = 0;
    /// The picture behind the download.
    virtual void ShowBackground() = 0;
    /// Presents characters while the player waits.
    virtual void InitCharacterTips() = 0;
    /// Gives way to the next part of the start.
    virtual void startup() = 0;
};

}  // namespace client
