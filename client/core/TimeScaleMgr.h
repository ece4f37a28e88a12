#pragma once

namespace client {

/// The speed of the game's time: the product of three factors.
class TimeScaleMgr {
public:
    static TimeScaleMgr Instance;

    void SetGameScale(float value);
    void SetFightScale(float value);
    /// While a cut-in picture of a fight is shown.
    void SetFightTextureScale(float value);
    /// Applies the factors again.
    void SetTimeScale();
    float GetGameScale() const { return gameScale; }
    float GetTimeScaleExitTextureScale() const { return gameScale * fightScale; }
    /// Returns to normal speed. The factor of the cut-in picture is kept and counts again with the next change.
    void RevertScale();
    void SetDoubleSpeedState(bool state) { DoubleSpeedState = state; }

    float gameScale = 1;
    float fightScale = 1;
    float fightTextureScale = 1;
    /// Whether the player watches fights at double speed; sounds look at it.
    bool DoubleSpeedState = false;
};

}  // namespace client
