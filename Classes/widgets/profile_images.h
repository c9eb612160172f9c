#pragma once

#include "engine/sprite.h"
#include "records/owned.h"

#include <functional>
#include <string>

namespace engine {
struct HttpResponse;
}

// Players' pictures: fetched as Base64 text by address, the last 128 kept in memory. The address holds the
// picture's version, so a new picture has a new one. Addresses over 255 bytes are refused.

struct PROFILE_IMAGE_DATA
{
    std::string url;
    std::string base64String;
    engine::Ref<engine::Texture> texture; // since it was first shown
};
extern OwnedList<PROFILE_IMAGE_DATA> profile_image_data; // oldest first

// In the square that the sprite fills now: players send pictures of any shape. Without one nothing changes.
void showFace(engine::Sprite& sprite, const engine::Ref<engine::Texture>& picture);

// "…profile/ID.jpg?v=VERSION" on the resource server.
std::string profileImageUrl(const std::string& disp_user_id, const std::string& version);

PROFILE_IMAGE_DATA* findProfileImageCache(const std::string& url); // the newest, or null
void addProfileImageCache(const std::string& url, const std::string& base64String);
void setProfileImageCache(const std::string& url, engine::Sprite* sprite); // nothing when not cached
// Calls `done` with the address once the picture is cached, with "" when it can't be had.
void downloadProfileImage(const std::string& url, std::function<void(std::string)> done);

// A player's picture in a list, named after its address. A loaded one appears at the next urlCheck.
class WebImageData : public engine::Sprite
{
public:
    static engine::Ref<WebImageData> createData(const std::string& base64, const std::string& placeholder);

    bool initWithUrl_Base64(const std::string& url); // from the cache, else asks for it
    bool urlCheck(const std::string& url);           // true when it was cached and is shown now

private:
    void req_end_Base64(const engine::HttpResponse& response);
};

extern bool m_Base64_picload; // profile pictures travel as Base64 text
