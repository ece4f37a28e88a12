#pragma once

#include <boost/describe/class.hpp>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Component.h"

namespace engine {
class Texture;
}

namespace client {

/// Shows pictures in turn on the widget beside it, and begins anew after the last one.
class FrameAnimation : public engine::Component {
public:
    /// Seconds that each picture stays.
    float mAnimationInterval = 0.3f;

protected:
    void OnFrame() override;
    virtual std::size_t FrameCount() const = 0;
    virtual void ShowFrame(std::size_t frame) = 0;

private:
    float mCurPastTime = 0;
    std::size_t mCurrentFrame = 0;

    BOOST_DESCRIBE_CLASS(FrameAnimation, (Component), (mAnimationInterval), (), ())
};

class TextureAnimationLogic : public FrameAnimation {
public:
    std::vector<std::shared_ptr<engine::Texture>> mTextureName;

protected:
    std::size_t FrameCount() const override { return mTextureName.size(); }
    void ShowFrame(std::size_t frame) override;

private:
    BOOST_DESCRIBE_CLASS(TextureAnimationLogic, (FrameAnimation), (mTextureName), (), ())
};

/// Shows the sprites of one atlas in turn.
class SpriteAnimationLogic : public FrameAnimation {
public:
    std::vector<std::string> mSpriteName;

    /// "wave1;wave2;wave3"
    void SetSpriteString(const std::string& list);

protected:
    std::size_t FrameCount() const override { return mSpriteName.size(); }
    void ShowFrame(std::size_t frame) override;

private:
    BOOST_DESCRIBE_CLASS(SpriteAnimationLogic, (FrameAnimation), (mSpriteName), (), ())
};

}  // namespace client
