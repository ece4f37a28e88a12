#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

/// Calls to the publisher's platform service and to the device. Answers of the service come later, as a message that
/// PlatformListener hears; the device answers at once.
namespace client::PlatformHelper {

/// Keeps the screen awake and starts the service.
void Initialize();
void InitSDK();

// The player's account.

void UserLogin();
void UserLogout();
void ChangeAccount();
void UserCenter();
std::string IsUserCenterEnable();
std::string IsSwitchAccountEnable();
std::string IsLogoutEnable();
void CheckGiftCode(const std::string& giftCode, const std::string& extendParam);
void ModifySuccessShowSDKData();
void EnterGameSuccessHideSDKData();
void UploadPlayerInfo(const std::string& text);
void UpLoadGameInfo(const std::string& text);
/// The publisher's name for where this player came from.
std::string GetServiceId();
void GetCidAndSerial();
void ClearCidAndSerial();

// The service's own screens.

void GameNotice();
void OpenActivityNotice();
void ShowToolBar();
void CloseToolBar();
void SkipStoreReview();
void DoFeedback();
void OpenDialogExitGame();
/// Asks whether to leave the game, on channels of other publishers.
void Exit();

struct Share {
    std::string type, flag, text, imagePath, thumbImage, url, title;
};
void SendShare(const Share& share);

/// Schedules a notification after so many seconds; does nothing when they are negative.
void SetLocalNotification(const std::string& key, const std::string& title, const std::string& message, int seconds);
void DeleteLocalNotificationWithKey(const std::string& key);
void ClearAllLocalNotification();

/// Asks for the servers of updates.
void GetUpdateCDNPath();
void OnColloections(const std::string& json);

// The device.

/// "0" when the system would not ask the player.
std::string ShouldShowRequestPermission(const std::string& permission);
void GoToSettingPermission();
/// Into the clipboard of the device.
void CopyText(const std::string& text);
/// From 0 to 1.
float GetScreenBrightness();
/// No platform lets the client change it.
inline void SetScreenBrightness(float) {}
/// In megabytes; empty when the platform does not know.
std::optional<int> GetAvailMemory();
int GetNetworkState();
float GetBatteryLevel();
std::string GetChannelString();
void SpeechRecognize(std::span<const std::int16_t> samples);

// Films and pages of the web, which no platform shows.

inline void ShowWebView(const std::string&, float, float, float, float) {}
void CLoseWebView();
inline void PlayMovieAtPath(const std::string&) {}
void PlayLogoMovie();

// The alias and the tags by which the publisher's push messages find this device.

void SetAlias(const std::string& alias);
void DeleteAlias();
void SetTags(const std::vector<std::string>& tags);
void AddTags(const std::vector<std::string>& tags);
void DeleteTags(const std::vector<std::string>& tags);
void CleanTags();

}  // namespace client::PlatformHelper
