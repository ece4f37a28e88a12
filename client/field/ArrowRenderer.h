#pragma once

#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Template;
}

namespace client {

/// An arrow of a head and of segments in a row, which point along +z and are one unit long. All of them stay for the
/// next place of the arrow.
class ArrowRenderer : public engine::Component {
public:
    std::shared_ptr<engine::Template> head, segment;
    engine::Color mainColor{0, 1, 1, 1};

    /// The tip of the head is at the end. Between equal points there is no arrow.
    void SetPositions(glm::vec3 start, glm::vec3 end);

private:
    engine::Ref<engine::Node> AddPart(const std::shared_ptr<engine::Template>& source) const;

    engine::Ref<engine::Node> mHead;
    std::vector<engine::Ref<engine::Node>> mSegments;

    BOOST_DESCRIBE_CLASS(ArrowRenderer, (Component), (mainColor), (), ())
};

/// Lets the texture of an arrow flow, for all that share its material.
class SkillArrowAnim : public engine::Component {
protected:
    void OnFrame() override;

private:
    float time = 0;

    BOOST_DESCRIBE_CLASS(SkillArrowAnim, (Component), (), (), ())
};

}  // namespace client
