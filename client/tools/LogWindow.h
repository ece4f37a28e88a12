#pragma once

#include "engine/math/Types.h"

namespace client {

class ConsoleLog;

/// The window that slides down over the game and shows the console's log.
class LogWindow {
public:
    /// Pixels by which the console's text areas are higher than their lines, so that the last one is not cut.
    static constexpr float TEXT_AREA_OFFSET = 7;

    /// Turns the window round: it opens or closes from now on.
    void Turn() { mIsOpening = !mIsOpening; }
    bool IsOpening() const { return mIsOpening; }
    /// Fits it to the screen, before it slides.
    void Unfold();
    /// False when it is open, or closed, already.
    bool Move(float pixels);
    /// Ends the drawing of the window.
    void Fold() { mIsFolded = true; }
    bool IsFolded() const { return mIsFolded; }

    float Height() const { return mHeight; }
    /// Open or closed, and not on its way.
    bool Rests() const { return mHeight == mMost || mHeight == 0; }
    void Draw(const ConsoleLog& log);

private:
    bool mIsOpening = false;
    bool mIsFolded = true;
    float mHeight = 0;
    /// The height of the open window.
    float mMost = 0;
    glm::vec2 mScroll{0};
    /// ConsoleLog::Prints at the last drawing: after new lines the view scrolls to them.
    int mShownPrints = 0;
};

}  // namespace client
