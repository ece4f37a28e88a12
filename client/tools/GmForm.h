#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Types.h"

namespace client {

class Console;
struct GMCommandRecord;

/// The buttons of the GM commands, and a form for the parameters of the one that was chosen last.
class GmForm {
public:
    void Draw(Console& console);
    /// The buttons are hidden, and with them the form.
    void Close() { mIsOpen = false; }
    /// Chooses the last command whose name the text holds.
    void Choose(const std::string& text);

    // The chosen command: what it does, and the names of its parameters.

    std::string Desc() const;
    std::vector<std::string> Content() const;

private:
    void DrawForm(Console& console);
    void Choose(std::shared_ptr<const GMCommandRecord> row);

    std::shared_ptr<const GMCommandRecord> mRow;
    bool mIsOpen = false;
    std::vector<std::string> mParameters;
    /// The parameters of a command that does not name them.
    std::string mFreeText;
    glm::vec2 mScroll{0};
};

}  // namespace client
