#pragma once

#include <optional>
#include <string>

// Calls to the phone's side. Each one fails quietly when the phone's app lacks the method.

class BrowserNativeBridge
{
public:
    static bool openURL(const char* url);
};

class CaptureBridge
{
public:
    static bool saveScreenCapture(const char* path, int language);
    static int checkDiskSize(); // free megabytes; 0 when unknown
};

class InAppPurchaseBridge
{
public:
    static bool requestPurchasing(const char* productCode, const char* sessionId, const char* sessionKey,
                                  const char* loginId, const char* apiBaseUrl, int crystalId,
                                  int chargeLogId);
    // What became of the purchase; nothing without a store.
    static std::optional<bool> purchasingResult();
    static std::optional<bool> Receipt();
    static std::optional<bool> Signature();
    static void startPerchase(int chargeLogId); // -1 = none is pending
};

class LocalNotification
{
public:
    static void show(const std::string& text, int delaySeconds, int tag);
    static void cancel(int tag);
};

class PhotoBridge
{
public:
    static void openPhotoLibrary(int unused); // the picture comes through setEditImageCpp
};

class TwitterBridge
{
public:
    static void openTweetDialog(const char* text);
};

class PlatformDepend
{
public:
    static std::string getCountry();
};

class SocialUtility
{
public:
    static void openMailer(const char* subject, const char* body);
    static bool openLine(const char* text);
};

// What the phone's side delivers, on any thread. Whoever asked for it takes it before the next frame.
void setEditImageCpp(const std::string& base64); // the picture itself
void setCristalKakinCpp(const std::string& signedData, const std::string& signature, int chargeLogId);
