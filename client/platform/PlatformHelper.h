#pragma once

#include <string>

/// What the client asks of the publisher's platform service. Nobody waits for it: what it has to say comes later, as a
/// message of engine::Plugin.
namespace client::PlatformHelper {

/// The publisher's name for where this player came from.
std::string GetServiceId();
/// Asks for the servers of updates; PlatformListener hears the answer.
void GetUpdateCDNPath();
void UserLogin();
void UserLogout();
void UserCenter();
void GameNotice();
void CheckGiftCode(const std::string& giftCode, const std::string& extendParam);
void UploadPlayerInfo(const std::string& text);
void UpLoadGameInfo(const std::string& text);
void EnterGameSuccessHideSDKData();
/// Of the device's screen, from 0 to 1.
float GetScreenBrightness();
/// No platform lets the client change it.
inline void SetScreenBrightness(float) {}
/// Into the clipboard of the device.
void CopyText(const std::string& text);

}  // namespace client::PlatformHelper
