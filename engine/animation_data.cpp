/*
 * Turns the lines of an animation file into clips of parts and key frames, and finds clips by
 * name. A single pass hands each line to its reader; a part joins the clip begun last and a key
 * the part added last, so the order of lines carries the structure. Pictures are shared by name
 * across the file's clips and must be named before the parts that show them. The finished data is
 * handed out as const.
 */
#include "engine/animation_data.h"

#include "engine/files.h"
#include "engine/keyvalues.h"

#include <algorithm>
#include <map>

namespace ss {
namespace {

using engine::KeyValueLine;

constexpr int kMostFrames = 100000;

class DataReader
{
public:
    // Without a slash rfind gives npos, and npos + 1 is 0, so the folder is empty.
    explicit DataReader(std::string_view file) : m_folder(file.substr(0, file.rfind('/') + 1)) {}

    std::shared_ptr<AnimationData> read(std::string_view bytes)
    {
        auto data = std::make_shared<AnimationData>();
        const std::vector<KeyValueLine> lines = engine::readKeyValueLines(bytes);
        // A wrong first word gives data without clips, not null.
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
        // Listed before its parts are read: m_clip points to the same clip and goes on filling it.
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
        part.anchor = line.pair("anchor", part.anchor);
        part.flipX = line.text("flip") == "x";
        const std::string parent = line.text("parent");
        // Only parts already read can be parents, so an index always points backwards and no cycle
        // can arise. Of equal names the last wins.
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
        // A key starts from the pose before it, so a line needs to name only what changes.
        Pose pose = part.keys.empty() ? Pose{} : part.keys.back().pose;
        pose.place = {line.number("x", pose.place.x), line.number("y", pose.place.y)};
        pose.rotation = line.number("rotation", pose.rotation);
        pose.scale = line.pair("scale", pose.scale);
        pose.opacity = std::clamp(line.number("opacity", pose.opacity), 0.0f, 255.0f);
        // Show beats hide; with neither, the last state stays.
        pose.visible = line.has("show") || (pose.visible && !line.has("hide"));
        part.keys.push_back({frame, pose});
    }

    // "same NAME as OTHER flip=x"
    void reuse(AnimationData& data, const KeyValueLine& line)
    {
        if (const auto other = data.find(line.word(3))) {
            // Copies the parts read so far. m_clip stays as it was, so later part lines don't
            // reach the copy.
            auto clip = std::make_shared<Clip>(*other);
            clip->name = line.word(1);
            // Mirroring a mirrored clip gives the plain one: true != true is false.
            clip->flipX = other->flipX != (line.text("flip") == "x");
            data.clips.push_back(clip);
        }
    }

    std::string m_folder;
    std::map<std::string, engine::Ref<engine::Texture>> m_pictures;
    std::shared_ptr<Clip> m_clip;
};

} // namespace

std::shared_ptr<const Clip> AnimationData::find(std::string_view name) const
{
    const bool hasPackage = name.find('/') != name.npos;
    for (const auto& clip : clips) {
        const std::string_view full = clip->name;
        // The clip "hero/run" is found by "hero/run" and by "run".
        if (hasPackage ? full == name : full.substr(full.find('/') + 1) == name) {
            return clip;
        }
    }
    return nullptr;
}

std::shared_ptr<const AnimationData> readAnimationData(std::string_view file)
{
    const auto bytes = engine::files().read(file);
    return bytes ? DataReader(file).read(*bytes) : nullptr;
}

} // namespace ss
