#pragma once

#include <boost/describe/class.hpp>
#include <initializer_list>
#include <string>

#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
class WidgetTexture;
}  // namespace engine

namespace client {

/// Presents a character on a loading screen. There is one layout with the portrait on the left and one with it on the
/// right; both are filled and one is shown.
class CharacterShowcase : public engine::Component {
public:
    struct Character {
        bool isLeft = true;
        /// A short asset path.
        std::string portrait;
        glm::vec3 position{0};
        float scale = 1;
        std::string name, introduction, cvName;
        int typeIcon = 0;
        int qualityIcon = 0;
    };

protected:
    void ShowCharacter(const Character& character);
    /// Puts the picture on all of them, or takes theirs away and says that there is none.
    void LoadSetUITexture(const std::string& path, std::initializer_list<engine::Ref<engine::WidgetTexture>> textures);

    /// The picture on the screen.
    LoadTicket mPicture;

    engine::Ref<engine::Node> leftMode, rightMode;
    engine::Ref<engine::WidgetTexture> roleTexture_1, roleTexture_2;
    engine::Ref<engine::WidgetLabel> name_1, name_2;
    engine::Ref<engine::WidgetLabel> introduction_1, introduction_2;
    engine::Ref<engine::WidgetLabel> cVName_1, cVName_2;
    engine::Ref<engine::WidgetSprite> roleType_1, roleType_2;
    engine::Ref<engine::WidgetSprite> knightQuality_1, knightQuality_2;

    BOOST_DESCRIBE_CLASS(CharacterShowcase, (Component), (),
                         (leftMode, rightMode, roleTexture_1, roleTexture_2, name_1, name_2, introduction_1,
                          introduction_2, cVName_1, cVName_2, roleType_1, roleType_2, knightQuality_1, knightQuality_2),
                         ())
};

}  // namespace client
