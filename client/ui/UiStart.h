#pragma once

namespace client {

/// Joins the windows with the rest of the client, once at start-up: what scripts can bind and call, and what the
/// widgets ask for.
void ConnectUi();

}  // namespace client
