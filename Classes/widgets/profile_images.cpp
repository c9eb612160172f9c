/*
 * Fetches players' pictures as Base64 text, keeps them in a bounded list and shows them cut to a
 * square. Each way in looks in the list first and sends a request only when the address isn't
 * there; an answer goes through keep into the list. Decoding waits until a picture is first shown.
 * WebImageData doesn't change its look when the answer comes, so its owner has to call urlCheck
 * again.
 */
#include "widgets/profile_images.h"

#include "engine/base64.h"
#include "engine/http.h"
#include "records/session.h"
#include "records/text.h"

#include <algorithm>

OwnedList<PROFILE_IMAGE_DATA> profile_image_data;

bool m_Base64_picload = true;

namespace {
constexpr std::size_t kMostPictures = 128;
constexpr std::size_t kLongestUrl = 255;
constexpr int kHttpOk = 200;
constexpr const char* kPlaceholder = "res/profile/face_0.png";

void show(engine::Sprite& sprite, PROFILE_IMAGE_DATA& entry)
{
    // The texture stays in the entry, so later sprites with the same address share it without
    // decoding again.
    if (!entry.texture) {
        entry.texture = engine::Texture::fromImage(engine::base64Decode(entry.base64String));
    }
    showFace(sprite, entry.texture);
}

void keep(const engine::HttpResponse& response)
{
    // The server writes "+" so, as a plus sign would not survive the way.
    addProfileImageCache(response.request.url, Replace(response.body, "###plus###", "+"));
}

bool arrived(const engine::HttpResponse& response)
{
    return response.success && response.status == kHttpOk;
}

engine::HttpRequest request(const std::string& url)
{
    engine::HttpRequest request;
    request.url = url;
    return request;
}
} // namespace

void showFace(engine::Sprite& sprite, const engine::Ref<engine::Texture>& picture)
{
    if (!picture) {
        return;
    }
    // The width on screen is taken before the new picture changes the sprite's size. For a sprite
    // 100 wide at scale 0.5 it is 50; a picture of 300 × 200 is then cut to the middle 200 × 200,
    // from x = 50, and scaled by 50 / 200 = 0.25.
    const float frame = sprite.size().width * sprite.scaleX();
    const auto [width, height] = picture->size();
    // At least 1, as the scale is divided by it.
    const float side = std::max(std::min(width, height), 1.0f);
    sprite.setTexture(picture);
    sprite.setRect({(width - side) / 2, (height - side) / 2, side, side});
    sprite.setScale(frame / side);
}

std::string profileImageUrl(const std::string& disp_user_id, const std::string& version)
{
    return mynetdata->server_url_res + "profile/" + disp_user_id + ".jpg?v=" + version;
}

PROFILE_IMAGE_DATA* findProfileImageCache(const std::string& url)
{
    // New entries go to the end, so searching backwards finds the newest of several with one
    // address. The list owns the entry: the pointer must not be kept past a later
    // addProfileImageCache, which may drop it.
    const auto found = std::find_if(profile_image_data.rbegin(), profile_image_data.rend(),
                                    [&](const auto& entry) { return entry->url == url; });
    return found == profile_image_data.rend() ? nullptr : found->get();
}

void addProfileImageCache(const std::string& url, const std::string& base64String)
{
    if (url.empty() || base64String.empty()) {
        return;
    }
    // The entry added first goes, however recently it was shown. An address added twice takes two
    // places.
    if (profile_image_data.size() >= kMostPictures) {
        profile_image_data.erase(profile_image_data.begin());
    }
    profile_image_data.push_back(std::make_unique<PROFILE_IMAGE_DATA>(url, base64String));
}

void setProfileImageCache(const std::string& url, engine::Sprite* sprite)
{
    if (PROFILE_IMAGE_DATA* entry = findProfileImageCache(url); entry && sprite) {
        show(*sprite, *entry);
    }
}

void downloadProfileImage(const std::string& url, std::function<void(std::string)> done)
{
    if (url.size() > kLongestUrl) {
        return;
    }
    if (findProfileImageCache(url)) {
        // For a cached picture `done` runs before this function returns, otherwise only when the
        // answer comes. Callers must cope with both.
        if (done) {
            done(url);
        }
        return;
    }
    engine::http().send(request(url), [url, done](const engine::HttpResponse& response) {
        if (arrived(response)) {
            // Stored before `done` is told, so that the callback can look the picture up.
            keep(response);
        }
        if (done) {
            done(arrived(response) ? url : "");
        }
    });
}

engine::Ref<WebImageData> WebImageData::createData(const std::string& base64, const std::string& placeholder)
{
    auto sprite = engine::make<WebImageData>();
    // The placeholder comes first because its width sets the frame that showFace fills. If it
    // can't be loaded there is no sprite at all.
    if (!sprite->setTexture(placeholder.empty() ? kPlaceholder : placeholder)) {
        return nullptr;
    }
    if (!base64.empty()) {
        showFace(*sprite, engine::Texture::fromImage(engine::base64Decode(base64)));
    }
    return sprite;
}

bool WebImageData::initWithUrl_Base64(const std::string& url)
{
    if (url.size() > kLongestUrl) {
        return false;
    }
    setName(url);
    if (!urlCheck(url)) {
        // The sprite may be gone when the answer comes, for instance when its list was closed. The
        // weak reference notices that, and the answer is then dropped.
        engine::http().send(request(url), [self = engine::Weak<WebImageData>(this)](const auto& response) {
            if (self) {
                self->req_end_Base64(response);
            }
        });
    }
    // True means that the address was accepted, not that the picture is shown.
    return true;
}

bool WebImageData::urlCheck(const std::string& url)
{
    PROFILE_IMAGE_DATA* entry = url.size() > kLongestUrl ? nullptr : findProfileImageCache(url);
    if (entry) {
        show(*this, *entry);
    }
    return entry != nullptr;
}

void WebImageData::req_end_Base64(const engine::HttpResponse& response)
{
    // Only for a sprite that nobody but its parent holds: others are on their way out.
    if (arrived(response) && referenceCount() == 1) {
        keep(response);
    }
}
