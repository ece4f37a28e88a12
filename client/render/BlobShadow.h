#pragma once

#include <map>

#include "client/render/BatchedShadowRender.h"
#include "client/resources/LoadTicket.h"

namespace client {

/// Draws the blob shadows of one layer.
class BatchedBlobShadowRender : public BatchedShadowRender {
protected:
    void OnCreate() override;

private:
    LoadTicket mMaterial;

    BOOST_DESCRIBE_CLASS(BatchedBlobShadowRender, (BatchedShadowRender), (), (), ())
};

/// A dark spot under a character, in place of the shadow of its own shape. It stays on the layer on which its node was
/// when it was enabled.
class BlobShadow : public engine::Component {
public:
    /// Half of its edge, in the space of its node; set before it is enabled.
    float size = 0;

    // All of them.

    /// Destroys the renderers that draw them. Shadows that are still enabled get new ones in the next frame.
    static void Clear();
    static void Show(int nLayer, bool isShow);
    static void ActiveAllRenders(bool act);
    /// Sets the parent of their renderers, also of those to come.
    static void ResetParentNode(engine::Ref<engine::Node> parent);

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    static engine::Ref<BatchedBlobShadowRender> RenderOf(int layer);

    static inline std::map<int, engine::Ref<BatchedBlobShadowRender>> batchedBlobShadowRenders;
    static inline engine::Ref<engine::Node> goParent;

    engine::Ref<BatchedBlobShadowRender> mRender;

    BOOST_DESCRIBE_CLASS(BlobShadow, (Component), (size), (), ())
};

}  // namespace client
