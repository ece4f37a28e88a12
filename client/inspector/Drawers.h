#pragma once

namespace engine {
class AudioSource;
class Camera;
class Collider;
class Collider2D;
class Light;
class Node;
class RectTransform;
class Renderer;
class Rigidbody;
class Rigidbody2D;
class VideoPlayer;
}  // namespace engine

namespace client {

class ColorViewer;
class MaterialViewer;
class TextureViewer;

// Drawers for the engine's usual components, each with rows of its own instead of the plain list of members. They are
// called in a GUI pass, and changes take effect at once.

/// The pose of a node, which is no component.
void DrawTransformComponent(engine::Node& node);
void DrawRectTransformComponent(engine::RectTransform& rectTransform);
void DrawRendererComponent(engine::Renderer& renderer, MaterialViewer& materials);

void DrawColliderComponent(engine::Collider& collider);
void DrawCollider2DComponent(engine::Collider2D& collider2D);
void DrawRigidbodyComponent(engine::Rigidbody& rigidbody);
void DrawRigidbody2DComponent(engine::Rigidbody2D& rigidbody2D);

void DrawCameraComponent(engine::Camera& camera, ColorViewer& colors, TextureViewer& textures);
void DrawLightComponent(engine::Light& light, ColorViewer& colors, TextureViewer& textures);
void DrawVideoPlayerComponent(engine::VideoPlayer& videoPlayer, TextureViewer& textures);
void DrawAudioSource(engine::AudioSource& audioSource);

}  // namespace client
