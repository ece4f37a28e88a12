#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <memory>
#include <optional>

#include "client/resources/LoadTicket.h"
#include "engine/base/DateTime.h"
#include "engine/object/Component.h"

namespace client {

/// Saves power while nobody touches the device: darkens the screen, leaves out costly effects, and lays a layer over
/// all windows whose touch brings everything back. Templates know it as "bright".
class bright : public engine::Component {
public:
    enum class BrightnessState : std::int32_t { Low = 0, Normal = 1 };
    BrightnessState GetBrightnessState() const { return mState; }

    void OnTouchOrMouseRelease();
    void ResetTimer();

    /// Seconds without a touch.
    float mLowLightTimeInterval = 60;
    /// Brightness of the dark screen, from 0 to 1.
    float mLowValue = 0.1f;

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override { OnTouchOrMouseRelease(); }

private:
    void Dim();
    /// Whether the screen can get darker at all.
    bool CanDim() const;
    void ShowBlockingLayer(const std::shared_ptr<engine::Asset>& layer);

    BrightnessState mState = BrightnessState::Normal;
    float mSysValue = 1;
    /// When the screen gets dark; empty while it is.
    std::optional<engine::DateTime> mLowLightTime;
    bool mOrignalPostEffect = true;
    bool mOrignalHdr = true;
    engine::Ref<engine::Node> BlockingLayer;
    LoadTicket mLayer;

    BOOST_DESCRIBE_CLASS(bright, (Component), (mLowLightTimeInterval, mLowValue), (), ())
};

}  // namespace client
