#include "engine/animation.h"

#include "engine/canvas.h"
#include "engine/files.h"
#include "engine/keyvalues.h"
#include "engine/texture.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace ss {
namespace {

using engine::KeyValueLine;
using engine::Vec2;

constexpr int kMostFrames = 100000;

// How a part stands at a key frame, or between two.
struct Pose
{
    Vec2 place;
    float rotation = 0;
    Vec2 scale{1, 1};
    float opacity = 255;
    bool visible = true;
};

struct Key
{
    float frame = 0;
    Pose pose;
};

struct Part
{
    std::string name;
    engine::Ref<engine::Texture> texture;
    engine::Rect rect;
    Vec2 anchor{0.5f, 0.5f};
    int parent = -1;
    bool flipX = false;
    std::vector<Key> keys;

    Pose at(float frame) const;
};

float between(float a, float b, float share)
{
    return a + (b - a) * share;
}

Pose Part::at(float frame) const
{
    const auto next = std::upper_bound(keys.begin(), keys.end(), frame,
                                       [](float value, const Key& key) { return value < key.frame; });
    if (next == keys.begin() || next == keys.end()) {
        return keys.empty() ? Pose{} : next == keys.end() ? keys.back().pose : next->pose;
    }
    const Key& last = *std::prev(next);
    const float share = (frame - last.frame) / (next->frame - last.frame);
    const Pose &a = last.pose, &b = next->pose;
    return {{between(a.place.x, b.place.x, share), between(a.place.y, b.place.y, share)},
            between(a.rotation, b.rotation, share),
            {between(a.scale.x, b.scale.x, share), between(a.scale.y, b.scale.y, share)},
            between(a.opacity, b.opacity, share),
            a.visible};
}

struct Clip
{
    std::string name; // "package/animation"
    int frames = 1;
    float fps = 30;
    bool flipX = false;
    std::vector<Part> parts;
};

engine::Transform transformOf(const Pose& pose)
{
    const float angle = -pose.rotation * std::numbers::pi_v<float> / 180;
    const float c = std::cos(angle), s = std::sin(angle);
    return {c * pose.scale.x, s * pose.scale.x, -s * pose.scale.y,
            c * pose.scale.y, pose.place.x,     pose.place.y};
}

} // namespace

struct AnimationData
{
    std::vector<std::shared_ptr<const Clip>> clips;

    std::shared_ptr<const Clip> find(std::string_view name) const
    {
        const bool hasPackage = name.find('/') != name.npos;
        for (const auto& clip : clips) {
            const std::string_view full = clip->name;
            if (hasPackage ? full == name : full.substr(full.find('/') + 1) == name) {
                return clip;
            }
        }
        return nullptr;
    }
};

// --- reading
// ------------------------------------------------------------------------------------------------

namespace {

Vec2 readVec(const KeyValueLine& line, std::string_view key, Vec2 fallback)
{
    const std::string* text = line.find(key);
    if (!text) {
        return fallback;
    }
    const std::vector<float> numbers = engine::numberList(*text);
    return {numbers[0], numbers.size() > 1 ? numbers[1] : numbers[0]};
}

class DataReader
{
public:
    explicit DataReader(std::string_view file) : m_folder(file.substr(0, file.rfind('/') + 1)) {}

    std::shared_ptr<AnimationData> read(std::string_view bytes)
    {
        auto data = std::make_shared<AnimationData>();
        const std::vector<KeyValueLine> lines = engine::readKeyValueLines(bytes);
        if (lines.empty() || lines[0].word(0) != "ssbp") {
            return data;
        }
        for (const KeyValueLine& line : lines) {
            const std::string& kind = line.word(0);
            if (kind == "picture") {
                m_pictures[line.word(1)] = engine::textures().load(m_folder + line.word(2));
            } else if (kind == "animation") {
                beginClip(*data, line);
            } else if (kind == "part" && m_clip) {
                addPart(line);
            } else if (kind == "key" && m_clip && !m_clip->parts.empty()) {
                addKey(m_clip->parts.back(), line);
            } else if (kind == "same") {
                reuse(*data, line);
            }
        }
        return data;
    }

private:
    void beginClip(AnimationData& data, const KeyValueLine& line)
    {
        m_clip = std::make_shared<Clip>();
        m_clip->name = line.word(1);
        m_clip->frames = int(std::clamp(line.number("frames", 1), 1.0f, float(kMostFrames)));
        const float fps = line.number("fps");
        m_clip->fps = fps > 0 ? std::min(fps, 1000.0f) : 30;
        data.clips.push_back(m_clip);
    }

    void addPart(const KeyValueLine& line)
    {
        Part part;
        part.name = line.word(1);
        part.texture = m_pictures[line.text("picture")];
        std::vector<float> rect = engine::numberList(line.text("rect"));
        rect.resize(4);
        part.rect = {rect[0], rect[1], rect[2], rect[3]};
        if (part.texture && part.rect.width <= 0) {
            part.rect = {0, 0, part.texture->size().width, part.texture->size().height};
        }
        part.anchor = readVec(line, "anchor", part.anchor);
        part.flipX = line.text("flip") == "x";
        const std::string parent = line.text("parent");
        for (size_t i = 0; i < m_clip->parts.size(); ++i) {
            if (m_clip->parts[i].name == parent) {
                part.parent = int(i);
            }
        }
        m_clip->parts.push_back(std::move(part));
    }

    static void addKey(Part& part, const KeyValueLine& line)
    {
        const float frame = engine::numberList(line.word(1))[0];
        if (!part.keys.empty() && frame <= part.keys.back().frame) {
            return; // out of order: damaged
        }
        Pose pose = part.keys.empty() ? Pose{} : part.keys.back().pose;
        pose.place = {line.number("x", pose.place.x), line.number("y", pose.place.y)};
        pose.rotation = line.number("rotation", pose.rotation);
        pose.scale = readVec(line, "scale", pose.scale);
        pose.opacity = std::clamp(line.number("opacity", pose.opacity), 0.0f, 255.0f);
        pose.visible = line.has("show") || (pose.visible && !line.has("hide"));
        part.keys.push_back({frame, pose});
    }

    // "same NAME as OTHER flip=x"
    void reuse(AnimationData& data, const KeyValueLine& line)
    {
        if (const auto other = data.find(line.word(3))) {
            auto clip = std::make_shared<Clip>(*other);
            clip->name = line.word(1);
            clip->flipX = other->flipX != (line.text("flip") == "x");
            data.clips.push_back(clip);
        }
    }

    std::string m_folder;
    std::map<std::string, engine::Ref<engine::Texture>> m_pictures;
    std::shared_ptr<Clip> m_clip;
};

std::string_view plainName(std::string_view file)
{
    file.remove_prefix(file.rfind('/') + 1);
    return file.substr(0, file.rfind('.'));
}

} // namespace

struct ResourceManager::Store
{
    std::map<std::string, std::shared_ptr<const AnimationData>, std::less<>> data;
};

ResourceManager::ResourceManager() : m_store(std::make_unique<Store>()) {}
ResourceManager::~ResourceManager() = default;

ResourceManager* ResourceManager::getInstance()
{
    static ResourceManager shared;
    return &shared;
}

void ResourceManager::addData(std::string_view file, std::string_view name)
{
    const std::string key(name.empty() ? plainName(file) : name);
    if (m_store->data.contains(key)) {
        return;
    }
    // A missing file is not remembered: a download may bring it.
    if (const auto bytes = engine::files().read(file)) {
        m_store->data.emplace(key, DataReader(file).read(*bytes));
    }
}

void ResourceManager::removeData(std::string_view name)
{
    if (const auto found = m_store->data.find(name); found != m_store->data.end()) {
        m_store->data.erase(found);
    }
}

void ResourceManager::removeAllData()
{
    m_store->data.clear();
}

std::shared_ptr<const AnimationData> ResourceManager::data(std::string_view name) const
{
    const auto found = m_store->data.find(name);
    return found == m_store->data.end() ? nullptr : found->second;
}

// --- playing
// ------------------------------------------------------------------------------------------------

namespace {

std::vector<Player*>& playersOnStage()
{
    static std::vector<Player*> players;
    return players;
}

} // namespace

struct Player::State
{
    ResourceManager* resources = nullptr;
    std::string dataName, animation;
    std::shared_ptr<const AnimationData> data;
    std::shared_ptr<const Clip> clip; // null: unknown, draws nothing
    double frame = 0;
    int loops = 0; // 0 = endless
    int loopCount = 0;
    int alpha = 255;
    bool playing = false;
    bool begins = false; // the first frame has not been seen yet
    bool skipsFrames = true;
    std::function<void(Player*)> onEnd;

    void findClip()
    {
        data = resources->data(dataName);
        clip = data ? data->find(animation) : nullptr;
    }
    int frames() const { return clip ? clip->frames : 0; }
    void move(double seconds);
};

// Moves on by the time given, over the clip's end as often as needed.
void Player::State::move(double seconds)
{
    constexpr double kRounding = 1e-6; // thirty thirtieths are a second
    if (!clip) {
        loopCount = std::max(loops, 1);
        playing = false;
        return;
    }
    const double shown = std::floor(frame + kRounding);
    frame += seconds * clip->fps;
    if (!skipsFrames) {
        frame = std::min(frame, shown + 1);
    }
    while (playing && frame + kRounding >= clip->frames) {
        ++loopCount;
        if (loops > 0 && loopCount >= loops) {
            loopCount = loops;
            frame = clip->frames - 1;
            playing = false;
        } else {
            frame = std::max(0.0, frame - clip->frames);
        }
    }
}

Player::Player(ResourceManager* resources) : m_state(std::make_unique<State>())
{
    m_state->resources = resources ? resources : ResourceManager::getInstance();
}

Player::~Player()
{
    std::erase(playersOnStage(), this);
}

engine::Ref<Player> Player::create(ResourceManager* resources)
{
    return engine::make<Player>(resources);
}

void Player::setData(std::string_view name)
{
    m_state->dataName = name;
    m_state->findClip();
}

const std::string& Player::dataName() const
{
    return m_state->dataName;
}

void Player::play(std::string_view animation, int loops, int startFrame)
{
    State& s = *m_state;
    s.animation = animation;
    s.findClip();
    s.loops = std::max(loops, 0);
    s.loopCount = 0;
    s.frame = std::clamp(startFrame, 0, std::max(s.frames() - 1, 0));
    s.playing = s.begins = true;
}

const std::string& Player::animationName() const
{
    return m_state->animation;
}

void Player::setLoop(int loops)
{
    m_state->loops = std::max(loops, 0);
}

int Player::getLoopCount() const
{
    return m_state->loopCount;
}

int Player::getFrameNo() const
{
    return int(m_state->frame + 1e-6);
}

int Player::frameCount() const
{
    return m_state->frames();
}

void Player::stop()
{
    m_state->playing = false;
}

void Player::setFrameSkipEnabled(bool on)
{
    m_state->skipsFrames = on;
}

void Player::setAlpha(int alpha)
{
    m_state->alpha = std::clamp(alpha, 0, 255);
}

void Player::setPlayEndCallback(std::function<void(Player*)> callback)
{
    m_state->onEnd = std::move(callback);
}

void Player::advance(double seconds)
{
    State& s = *m_state;
    if (!s.playing) {
        return;
    }
    if (s.begins) {
        s.begins = false;
        if (s.clip) {
            return; // the start frame is seen as well
        }
    }
    s.move(seconds);
    if (!s.playing) {
        const engine::Ref<Player> keep(this); // the callback may remove the player
        if (const auto callback = s.onEnd) {
            callback(this);
        }
    }
}

void Player::onEnter()
{
    Node::onEnter();
    playersOnStage().push_back(this);
}

void Player::onExit()
{
    std::erase(playersOnStage(), this);
    Node::onExit();
}

void Player::draw(engine::Canvas& canvas)
{
    const State& s = *m_state;
    if (!s.clip || s.animation.empty()) {
        return;
    }
    const engine::Transform base =
        s.clip->flipX ? canvas.transform * engine::Transform{-1, 0, 0, 1, 0, 0} : canvas.transform;
    const float opacity = canvas.opacity * s.alpha / 255.0f;

    struct Placed
    {
        engine::Transform transform;
        float opacity;
    };
    std::vector<Placed> placed;
    placed.reserve(s.clip->parts.size());
    for (const Part& part : s.clip->parts) {
        const Pose pose = part.at(float(s.frame));
        const Placed from = part.parent < 0 ? Placed{base, opacity} : placed[size_t(part.parent)];
        placed.push_back(
            {from.transform * transformOf(pose), pose.visible ? from.opacity * pose.opacity / 255 : 0});
        if (!part.texture || placed.back().opacity <= 0) {
            continue;
        }
        canvas.transform = placed.back().transform;
        canvas.opacity = placed.back().opacity;
        const engine::Size size{part.rect.width, part.rect.height};
        canvas.picture(*part.texture, part.rect,
                       {-part.anchor.x * size.width, -part.anchor.y * size.height, size.width, size.height},
                       part.flipX);
    }
}

void advancePlayers(double seconds)
{
    static std::vector<engine::Ref<Player>> players; // callbacks remove players
    players.assign(playersOnStage().begin(), playersOnStage().end());
    for (const auto& player : players) {
        if (player->onStage() && !player->paused()) {
            player->advance(seconds);
        }
    }
    players.clear();
}

} // namespace ss
