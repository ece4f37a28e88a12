/*
 * Draws the inspector's rows for common components, straight on the live object. A drawer calls
 * helpers such as Row, ToggleRow, ReadOnlyRow or Labelled for its members; Row picks the editor by
 * overload of Edited, which leads to the fields in Utility or to a switch. A pass shows the
 * current values and stores what the editors return, so there is no separate step to apply them.
 * Rows that depend on a shape or a mode are chosen anew on each pass. The state kept here between
 * passes is typedAngles, the angles typed last for a rotation.
 */
#include "client/inspector/Drawers.h"

#include <algorithm>
#include <concepts>

#include "client/inspector/ColorViewer.h"
#include "client/inspector/MaterialViewer.h"
#include "client/inspector/TextureViewer.h"
#include "client/inspector/Utility.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Numbers.h"
#include "engine/object/Node.h"
#include "engine/physics/Collider2D.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshCollider.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/VideoPlayer.h"
#include "engine/widget/RectTransform.h"

namespace client {
namespace {

using namespace engine;

constexpr float LabelWidth = 300;
const glm::quat Identity(1, 0, 0, 0);

/// The width of the names before small fields. They are shown whole even where the fields are narrow.
float NameWidth() {
    return std::max(Utility::smallFieldWidth, 100.0f);
}

void Label(const std::string& text, float width = 0) {
    gui::Label(text, {.width = width}, Utility::LabelStyle);
}

// The editor of each kind of value.

float Edited(float value) {
    return Utility::FloatField(value);
}
int Edited(int value) {
    return Utility::IntField(value);
}
bool Edited(bool value) {
    return gui::Toggle(value, "", {}, Utility::ToggleStyle);
}
/// Masks are always of layers here.
std::uint32_t Edited(std::uint32_t value) {
    // The popup works on int. The casts keep all 32 bits, so a mask with its top bit set turns
    // negative on the way and comes back unchanged.
    return static_cast<std::uint32_t>(Utility::DrawLayerMaskPopup(static_cast<int>(value)));
}
std::string Edited(const std::string& value) {
    return Utility::DrawText(value);
}
glm::vec2 Edited(glm::vec2 value) {
    return Utility::DrawVector2(value);
}
glm::vec3 Edited(glm::vec3 value) {
    return Utility::DrawVector3(value);
}
template <class T>
requires std::is_enum_v<T> T Edited(T value) {
    return Utility::DrawPopup(value);
}

// The rows.

void Labelled(const char* label, const std::invocable auto& draw) {
    // The row lasts until this object is destroyed, so what draw emits stands beside the label. An
    // empty label still takes LabelWidth, which lines a second row up with the first.
    const gui::Row row;
    Label(label, LabelWidth);
    draw();
}

/// Draws a row with its editor. The value is written only when it was edited.
template <class T>
void Row(const char* label, T& value) {
    Labelled(label, [&] {
        if (T edited = Edited(value); edited != value) value = std::move(edited);
    });
}

void ReadOnlyRow(const char* label, const std::string& text) {
    Labelled(label, [&] { Utility::DrawObjectField(text); });
}

void ReadOnlyRow(const char* label, const std::shared_ptr<Asset>& asset) {
    // DrawObjectField turns the empty text into "null", so a missing asset reads differently from
    // one without a name.
    ReadOnlyRow(label, !asset ? "" : asset->AssetName().empty() ? "(no file)" : asset->AssetName());
}

void BoundsRow(const Bounds& bounds) {
    const auto text = [](glm::vec3 value) { return ToText(ValueTypeOf<glm::vec3>(), &value); };
    ReadOnlyRow("Bounds",
                bounds.IsEmpty() ? "" : "Center: " + text(bounds.Center()) + ", Size: " + text(bounds.Size()));
}

void ToggleRow(const char* label, bool& value) {
    const gui::Row row;
    // The label belongs to the switch itself instead of the LabelWidth column, and the value is
    // assigned on each pass, unlike in Row.
    value = gui::Toggle(value, label, {}, Utility::ToggleStyle);
}

/// A label that brings back the usual value of its row.
bool ResetButton(const char* label) {
    return gui::Button(label, {.width = NameWidth()}, Utility::ButtonStyle);
}

// Returns the value to store, and callers store it on each pass. An untouched value stays exactly
// as it is, because a number field whose text did not change returns its number without parsing
// it.
template <class T>
T ResetRow(const char* label, T value, T (*draw)(T), T reset) {
    const gui::Row row;
    const bool isReset = ResetButton(label);
    // The fields are drawn even when the button was pressed, which keeps the controls of the pass
    // the same. The reset value then wins over an edit.
    value = draw(value);
    return isReset ? reset : value;
}

/// Draws names, each with its number, behind the label of a row.
void Numbers(std::initializer_list<std::pair<const char*, float*>> numbers, const gui::Place& names = {}) {
    // The pointers must not be null. Each number is overwritten with the result of its field, so
    // the caller's members change directly.
    for (const auto& [name, number] : numbers) {
        gui::Label(name, names, Utility::LabelStyle);
        *number = Edited(*number);
    }
}

/// A row of switches for the axes that a body is locked on, one bit each.
void ConstraintRow(const char* label, int& constraints, std::initializer_list<std::pair<const char*, int>> flags) {
    const gui::Row row;
    gui::Space(20);
    Label(label, LabelWidth);
    for (const auto& [name, flag] : flags) {
        // The switches are drawn from the bits, and only a flipped one changes them. With X as 2,
        // Y as 4 and Z as 8, constraints of 10 show X and Z as frozen; switching Y on gives 14,
        // and switching X off then gives 12.
        const bool isFrozen = Utility::ContainsFlag(constraints, flag);
        if (gui::Toggle(isFrozen, name, {}, Utility::ToggleStyle) == isFrozen) continue;
        constraints = isFrozen ? Utility::RemoveFlag(constraints, flag) : Utility::AddFlag(constraints, flag);
    }
}

/// The key of the picked colour: its title, and the component that tells it from others of that title.
std::string ColorKey(const char* title, const Component& owner) {
    // A camera with the id 7 gets "Camera Background##7", so one with another id has a key of its
    // own.
    return std::string(title) + "##" + ToText(std::int64_t{owner.Id()});
}

/// A rotation, and the angles that it was typed as: it would read back "-5" as 355.
struct TypedAngles {
    // No unit rotation equals this zero start value, so nothing matches before the first angles
    // are typed.
    glm::quat rotation{0, 0, 0, 0};
    glm::vec3 angles{0};
};
// One entry serves all nodes: typing angles for a second node replaces those of the first, which
// then shows computed angles again unless its rotation is the same.
TypedAngles typedAngles;

glm::vec3 ShownAngles(const Node& node) {
    if (node.LocalRotation() == typedAngles.rotation) return typedAngles.angles;
    // Rounding to thousandths hides the noise of the conversion, so 44.99999 reads 45. It comes
    // before the wrap: -0.0001 rounds to 0, while wrapping first would give 359.9999, which rounds
    // to 360.
    return glm::mod(glm::round(node.LocalEuler() * 1000.0f) / 1000.0f, 360.0f);
}

}  // namespace

void DrawTransformComponent(Node& node) {
    node.SetLocalPosition(ResetRow("Position", node.LocalPosition(), Utility::DrawVector3, glm::vec3(0)));
    {
        const gui::Row row;
        const bool isReset = ResetButton("Rotation");
        // Angles are written only when edited, or a node would turn while it is looked at.
        const glm::vec3 angles = ShownAngles(node);
        if (const glm::vec3 edited = Utility::DrawVector3(angles); edited != angles) {
            node.SetLocalEuler(edited);
            // The rotation is read back after SetLocalEuler because ShownAngles compares it
            // exactly with what the node returns. This is how a typed -5 goes on being shown as
            // -5.
            typedAngles = {node.LocalRotation(), edited};
        }
        // Comes after the edit, so the button wins when both happen in one pass.
        if (isReset) node.SetLocalRotation(Identity);
    }
    node.SetLocalScale(ResetRow("Scale", node.LocalScale(), Utility::DrawVector3, glm::vec3(1)));
}

void DrawRectTransformComponent(RectTransform& rectTransform) {
    Node& node = rectTransform.GetNode();
    node.SetLocalPosition(ResetRow("Position", node.LocalPosition(), Utility::DrawVector3, glm::vec3(0)));
    {
        const gui::Row row;
        Numbers({{"Width", &rectTransform.sizeDelta.x}, {"Height", &rectTransform.sizeDelta.y}},
                {.width = NameWidth()});
    }
    Label("Anchors", NameWidth());
    // Draws a named point as two numbers in a row. The reference leads to the member itself, so
    // edits land there with no setter.
    const auto point = [](const char* name, glm::vec2& place, float width = 0) {
        const gui::Row row;
        Label(name, width);
        Numbers({{"X", &place.x}, {"Y", &place.y}});
    };
    point("Min", rectTransform.anchorMin);
    point("Max", rectTransform.anchorMax);
    point("Pivot", rectTransform.pivot, NameWidth());
    // Shown as the four raw parts of the quaternion, so no angles are converted and typedAngles
    // plays no role.
    node.SetLocalRotation(ResetRow("Rotation", node.LocalRotation(), Utility::DrawQuaternion, Identity));
    node.SetLocalScale(ResetRow("Scale", node.LocalScale(), Utility::DrawVector3, glm::vec3(1)));
}

void DrawRendererComponent(Renderer& renderer, MaterialViewer& materials) {
    Row("Light probes", renderer.lightProbes);
    Row("Reflection Probes", renderer.reflectionProbes);
    Label("Anchor Override : " + (renderer.probeAnchor ? renderer.probeAnchor->Name() : "null"));
    Row("Cast Shadows", renderer.shadowCasting);
    Row("Receive Shadows", renderer.receivesShadows);
    Row("Motion Vectors", renderer.motionVectors);
    Labelled("Shared Materials", [&] {
        for (int slot = 0; slot < renderer.MaterialCount(); ++slot)
            materials.DrawMaterialField(renderer.SharedMaterial(slot));
    });
}

void DrawColliderComponent(Collider& collider) {
    // Handled first and left early: a character controller gets neither the trigger row nor the
    // material row.
    if (auto* walker = dynamic_cast<CharacterController*>(&collider)) {
        Row("Slope Limit", walker->slopeLimit);
        Row("Step Offset", walker->stepOffset);
        Row("Skin Width", walker->skinWidth);
        Row("Min Move Distance", walker->minMoveDistance);
        Row("Center", walker->center);
        Row("Radius", walker->radius);
        Row("Height", walker->height);
        return;
    }
    ToggleRow("Is Trigger", collider.isTrigger);
    ReadOnlyRow("Physic Material", collider.material);
    // dynamic_cast gives null for another shape, so the first branch that matches draws. A shape
    // derived from a listed one is drawn as that one.
    if (auto* box = dynamic_cast<BoxCollider*>(&collider)) {
        Row("Center", box->center);
        Row("Size", box->size);
    } else if (auto* sphere = dynamic_cast<SphereCollider*>(&collider)) {
        Row("Center", sphere->center);
        Row("Radius", sphere->radius);
    } else if (auto* capsule = dynamic_cast<CapsuleCollider*>(&collider)) {
        Row("Center", capsule->center);
        Row("Radius", capsule->radius);
        Row("Height", capsule->height);
        Row("Direction", capsule->direction);
    } else {
        // The mesh is only named. This shape and unlisted ones have no size to edit here, so their
        // world bounds are shown read-only.
        if (auto* shaped = dynamic_cast<MeshCollider*>(&collider)) ReadOnlyRow("Mesh", shaped->mesh);
        BoundsRow(collider.WorldBounds());
    }
}

void DrawCollider2DComponent(Collider2D& collider2D) {
    ReadOnlyRow("Physic Material", collider2D.material);
    ToggleRow("Is Trigger", collider2D.isTrigger);
    ToggleRow("Use By Effector", collider2D.usedByEffector);
    // Common rows come first, then those of the first shape that matches. A new shape needs a
    // branch here, or it shows just its bounds.
    if (auto* box = dynamic_cast<BoxCollider2D*>(&collider2D)) {
        ToggleRow("Use By Composite", box->usedByComposite);
        ToggleRow("Auto Tiling", box->autoTiling);
        Row("Offset", box->offset);
        Row("Size", box->size);
        Row("Edge Radius", box->edgeRadius);
    } else if (auto* circle = dynamic_cast<CircleCollider2D*>(&collider2D)) {
        Row("Offset", circle->offset);
        Row("Radius", circle->radius);
    } else if (auto* capsule = dynamic_cast<CapsuleCollider2D*>(&collider2D)) {
        Row("Offset", capsule->offset);
        Row("Size", capsule->size);
        Row("Direction", capsule->direction);
    } else if (auto* composite = dynamic_cast<CompositeCollider2D*>(&collider2D)) {
        Row("Offset", composite->offset);
        Row("Geometry Type", composite->geometryType);
        Row("Generation Type", composite->generationType);
        Row("Vertex Distance", composite->vertexDistance);
        Row("Edge Radius", composite->edgeRadius);
    } else if (auto* edge = dynamic_cast<EdgeCollider2D*>(&collider2D)) {
        Row("Offset", edge->offset);
        Row("Edge Radius", edge->edgeRadius);
    } else if (auto* polygon = dynamic_cast<PolygonCollider2D*>(&collider2D)) {
        ToggleRow("Use By Composite", polygon->usedByComposite);
        ToggleRow("Auto Tiling", polygon->autoTiling);
        Row("Offset", polygon->offset);
    } else {
        BoundsRow(collider2D.WorldBounds());
    }
}

void DrawRigidbodyComponent(Rigidbody& rigidbody) {
    Row("Mass", rigidbody.mass);
    Row("Drag", rigidbody.drag);
    Row("Angular Drag", rigidbody.angularDrag);
    ToggleRow("Use Gravity", rigidbody.useGravity);
    ToggleRow("Is Kinematic", rigidbody.isKinematic);
    Row("Interpolate", rigidbody.interpolation);
    Row("Collisiont Detection", rigidbody.collisionDetection);
    Label("Constraints", LabelWidth);
    // Both rows edit the same integer, so their bits must not overlap: all six switches on give 2
    // + 4 + 8 + 16 + 32 + 64 = 126.
    ConstraintRow("Freeze Position", rigidbody.constraints, {{"X", 2}, {"Y", 4}, {"Z", 8}});
    ConstraintRow("Freeze Rotation", rigidbody.constraints, {{"X", 16}, {"Y", 32}, {"Z", 64}});
}

void DrawRigidbody2DComponent(Rigidbody2D& rigidbody2D) {
    Row("Body Type", rigidbody2D.bodyType);
    ToggleRow("Simulated", rigidbody2D.simulated);
    ToggleRow("Use Auto Mass", rigidbody2D.useAutoMass);
    Labelled("Mass", [&] {
        const float mass = Edited(rigidbody2D.mass);
        // With auto mass the field still shows the number, but an edit is dropped.
        if (!rigidbody2D.useAutoMass) rigidbody2D.mass = mass;
    });
    Row("Linear Drag", rigidbody2D.drag);
    Row("Angular Drag", rigidbody2D.angularDrag);
    Row("Gravity Scale", rigidbody2D.gravityScale);
    Row("Collisiont Detection", rigidbody2D.collisionDetection);
    Row("Sleeping Mode", rigidbody2D.sleepMode);
    Row("Interpolate", rigidbody2D.interpolation);
    Label("Constraints", LabelWidth);
    // The 2D body has its own numbering: the bits start at 1 and the single rotation axis is Z, so
    // everything frozen is 1 + 2 + 4 = 7. The flags of the 3D drawer do not fit here.
    ConstraintRow("Freeze Position", rigidbody2D.constraints, {{"X", 1}, {"Y", 2}});
    ConstraintRow("Freeze Rotation", rigidbody2D.constraints, {{"Z", 4}});
}

void DrawCameraComponent(Camera& camera, ColorViewer& colors, TextureViewer& textures) {
    Row("Clear Flags", camera.clear);
    {
        const gui::Scope mayBeMissing(0);
        // Depends on the order of the enumerators: Color and those with smaller values show the
        // background. Reordering Clear changes which modes have this row.
        if (camera.clear <= Camera::Clear::Color)
            Labelled("Background", [&] {
                camera.background = colors.DrawColorField(ColorKey("Camera Background", camera), camera.background);
            });
    }
    Row("Culling Mask", camera.cullingMask);
    Row("Orthographic", camera.orthographic);
    Row("Field Of View", camera.fieldOfView);
    const gui::Place letter{.minWidth = 15};
    Labelled("Clipping Planes", [&] { Numbers({{"Near", &camera.nearPlane}}, {.width = NameWidth()}); });
    // The empty label puts Far in the column below Near.
    Labelled("", [&] { Numbers({{"Far", &camera.farPlane}}, {.width = NameWidth()}); });
    Labelled("Viewport rect", [&] { Numbers({{"X", &camera.viewport.x}, {"Y", &camera.viewport.y}}, letter); });
    Labelled("", [&] { Numbers({{"W", &camera.viewport.width}, {"H", &camera.viewport.height}}, letter); });
    Row("Depth", camera.depth);
    Row("Rendering Path", camera.renderingPath);
    Labelled("Target Texture", [&] { textures.DrawTextureField(camera.targetTexture); });
    Row("Occlusion Culling", camera.allowOcclusionCulling);
    Row("Allow HDR", camera.allowHdr);
    Row("Allow MSAA", camera.allowMsaa);
    Row("Target Display", camera.targetDisplay);
}

void DrawLightComponent(Light& light, ColorViewer& colors, TextureViewer& textures) {
    Row("Type", light.kind);
    {
        const gui::Scope mayBeMissing(0);
        // A spot light has Range and Spot Angle, a point light Range alone, an area light its
        // range as plain text, and other kinds none of these.
        if (light.kind == Light::Kind::Spot || light.kind == Light::Kind::Point) Row("Range", light.range);
        if (light.kind == Light::Kind::Spot) Row("Spot Angle", light.spotAngle);
        if (light.kind == Light::Kind::Area)
            gui::Label("Range : " + ToText(light.range), {}, Utility::BackgroundedWhiteLabelStyle);
    }
    Labelled("Color", [&] { light.color = colors.DrawColorField(ColorKey("Light Color", light), light.color); });
    Row("Intensity", light.intensity);
    Row("Indirect Multiplier", light.bounceIntensity);
    Row("Shadow Type", light.shadows);
    Labelled("Cookie", [&] { textures.DrawTextureField(light.cookie); });
    Row("Cookie Size", light.cookieSize);
    Labelled("Draw Halo", [&] {
        // The halo is a component of its own on the same node, looked up on each pass. Without it,
        // a note takes the place of the switch.
        if (const Ref<Halo> halo = light.GetNode().Get<Halo>())
            halo->SetEnabled(Edited(halo->Enabled()));
        else
            gui::Label("No Halo Attach On This GameObject", {}, Utility::YelloLabelStyle);
    });
    ReadOnlyRow("Flare", light.flare);
    Row("Render Mode", light.renderMode);
    Row("Culling Mask", light.cullingMask);
}

void DrawVideoPlayerComponent(VideoPlayer& videoPlayer, TextureViewer& textures) {
    Row("Source", videoPlayer.source);
    // Only the source in use is shown. The clip cannot be changed here, the URL can.
    if (videoPlayer.source == VideoPlayer::Source::Clip)
        ReadOnlyRow("Video Clip", videoPlayer.clip);
    else
        Row("URL", videoPlayer.url);
    Row("Play On Awake", videoPlayer.playOnAwake);
    Row("Wait For First Frame", videoPlayer.waitForFirstFrame);
    Row("Loop", videoPlayer.loop);
    Row("Playback Speed", videoPlayer.playbackSpeed);
    Row("Render Mode", videoPlayer.renderMode);
    Labelled("Target Texture", [&] { textures.DrawTextureField(videoPlayer.targetTexture); });
    Row("Aspect Ratio", videoPlayer.aspectRatio);
    Row("Audio Output Mode", videoPlayer.audioOutput);
}

void DrawAudioSource(AudioSource& audioSource) {
    // Clip and mixer group are read-only. The rows below store what their editors return, with no
    // range applied here.
    ReadOnlyRow("Audio Clip", audioSource.clip);
    ReadOnlyRow("Output", audioSource.mixerGroup);
    ToggleRow("Mute", audioSource.mute);
    ToggleRow("Bypass Effects", audioSource.bypassEffects);
    ToggleRow("Bypass Listener Effects", audioSource.bypassListenerEffects);
    ToggleRow("Bypass Reverb Zones", audioSource.bypassReverbZones);
    ToggleRow("Play On Awake", audioSource.playOnAwake);
    ToggleRow("Loop", audioSource.loop);
    Row("Priority", audioSource.priority);
    Row("Volume", audioSource.volume);
    Row("Pitch", audioSource.pitch);
    Row("Stereo Pan", audioSource.stereoPan);
    Row("Spatial Blend", audioSource.spatialBlend);
    Row("Reverb Zone Mix", audioSource.reverbZoneMix);
}

}  // namespace client
