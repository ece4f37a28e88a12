/*
 * Rewinds and shows the cart that a virtual camera follows when the camera's component is enabled,
 * and tells VirCamManager when a cart has arrived.
 */
#include "client/field/VirCamDollyCart.h"

#include "client/field/VirCamManager.h"
#include "engine/cinema/CameraCart.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/object/Node.h"

namespace client {

engine::Ref<engine::CameraCart> VirCamActiveDollyCart::Cart() const {
    const auto camera = GetNode().Get<engine::VirtualCamera>();
    return camera && camera->follow ? camera->follow->Get<engine::CameraCart>() : nullptr;
}

void VirCamActiveDollyCart::OnEnable() {
    const auto cart = Cart();
    if (!cart) return;
    // Rewound before it is switched on, so it does not appear at its old place.
    cart->position = 0;
    cart->GetNode().SetActive(true);
}

void VirCamActiveDollyCart::OnDisable() {
    if (const auto cart = Cart()) cart->GetNode().SetActive(false);
}

void VirCamDollyCartOver::OnFrame() {
    const auto cart = GetNode().Get<engine::CameraCart>();
    const bool isOver = cart && cart->CheckOver();
    // Once: the cart may stand there for a while.
    if (isOver && !mWasOver && VirCamManager::Instance) VirCamManager::Instance->OnStartReady();
    // Stored in each frame, so a cart that leaves the end can report its next arrival.
    mWasOver = isOver;
}

}  // namespace client
