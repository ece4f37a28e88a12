#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Types.h"
#include "engine/text/Font.h"

namespace engine {

class Mesh;

/// A text that stands in the scene, with its middle on its node. The MeshRenderer beside it draws it; one is added when
/// it is missing. Markup is that of labels.
class SceneText : public Component {
public:
    const std::string& Text() const { return mText; }
    void SetText(std::string text);
    /// Null for the default font.
    void SetFont(std::shared_ptr<Font> font);
    /// The height of a line, in units of the scene.
    void SetSize(float size);
    void SetColor(Color color);

    static void DescribeProperties(PropertyList<SceneText>& list) {
        list.Add<&SceneText::Text, &SceneText::SetText>("text");
    }

protected:
    void OnCreate() override;
    void OnEdited() override { Build(); }
    void OnWillRender(Camera&) override;

private:
    void Build();

    std::string mText;
    std::shared_ptr<Font> mFont;
    float mSize = 1;
    Color mColor;
    std::shared_ptr<Mesh> mMesh;
    int mGeneration = 0;

    BOOST_DESCRIBE_CLASS(SceneText, (Component), (), (), (mText, mFont, mSize, mColor))
};

}  // namespace engine
