/*
 * Draws small scenes without a display, saves them as PNG and compares single pixels with the
 * expected colours. Tests put nodes on m_layer, call shoot() to render and load the picture into
 * m_shot, and read it with at(), which counts y upwards as the stage does. Helpers build textures
 * and whole image files in memory, some of them damaged on purpose, for the tests of loading,
 * caching and shrinking. Each shoot() replaces the former picture, so a test that compares two has
 * to move the first one out.
 */
#include "engine_test.h"

#include "engine/canvas.h"
#include "engine/scroll.h"
#include "engine/surface.h"
#include "engine/text.h"
#include "engine/view.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>

#include <zlib.h>

using namespace engine;

namespace {

constexpr Color kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255}, kGrey{128, 128, 128};

// Two by two fields of 10 pixels: red, green; blue, clear.
Ref<Texture> fourFields()
{
    std::vector<Color> pixels;
    for (int y = 0; y < 20; ++y) {
        for (int x = 0; x < 20; ++x) {
            pixels.push_back(y < 10 ? (x < 10 ? kRed : kGreen) : x < 10 ? kBlue : Color{0, 0, 0, 0});
        }
    }
    return Texture::fromPixels(20, 20, pixels.data());
}

std::string fileOf(SDL_Surface* surface, bool jpeg)
{
    // The stream writes into a fixed megabyte and can't make it grow, so larger files don't fit.
    // Its position after saving is the file's length, to which the buffer is then cut.
    std::string file(1 << 20, 0);
    SDL_RWops* stream = SDL_RWFromMem(file.data(), int(file.size()));
    jpeg ? IMG_SaveJPG_RW(surface, stream, 0, 90) : IMG_SavePNG_RW(surface, stream, 0);
    file.resize(size_t(SDL_RWtell(stream)));
    SDL_RWclose(stream);
    return file;
}

std::string pngFile(int width, int height, Color color)
{
    const Surface surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32));
    SDL_FillRect(surface.get(), nullptr, SDL_MapRGBA(surface->format, color.r, color.g, color.b, color.a));
    return fileOf(surface.get(), false);
}

// A part of a JPEG, with its length.
std::string part(char kind, const std::string& data)
{
    // The length takes two bytes, the high one first, and counts itself: "note" has 4 bytes, so 0
    // and 6 are written.
    return {"\xFF" + std::string(1, kind) + char((data.size() + 2) >> 8) + char(data.size() + 2) + data};
}

// Eight by eight pixels that come more and more clearly, in so many scans.
std::string jpegInScans(int count)
{
    const std::string none(15, '\0'), begin = std::string("\1\1\0", 3);
    std::string file = "\xFF\xD8" + part('\xDB', '\0' + std::string(64, '\1')) +
                       part('\xC2', std::string("\x08\0\x08\0\x08\1\1\x11\0", 9)) +
                       part('\xC4', std::string("\0\1", 2) + none + '\0') +
                       part('\xC4', "\x10\1" + none + '\0') + part('\xDA', begin + std::string(3, '\0')) +
                       '\x7F';
    for (int i = 1; i < count; ++i) {
        file += part('\xDA', begin + std::string("\1\x3F\0", 3)) + '\x7F';
    }
    return file + "\xFF\xD9";
}

// One colour, from a file's bytes as most pictures are.
Ref<Texture> plain(int width, int height, Color color)
{
    return Texture::fromImage(pngFile(width, height, color));
}

// Its checksums are right, its pixels can't be read.
std::string hollowPng(int width, int height)
{
    std::string file = pngFile(width, height, kRed);
    // A PNG chunk is length, name, data and checksum, so the length lies in the four bytes before
    // the name, high byte first.
    const size_t data = file.find("IDAT");
    size_t length = 0;
    for (size_t i = data - 4; i < data; ++i) {
        length = length << 8 | uint8_t(file[i]);
    }
    std::fill_n(file.begin() + long(data) + 4, length, '\xFF');
    // The checksum covers the name and the data, hence length + 4 from the name on. It is stored
    // behind the data, high byte first.
    const auto sum = uint32_t(crc32(0, reinterpret_cast<const Bytef*>(&file[data]), uInt(length + 4)));
    for (size_t i = 0; i < 4; ++i) {
        file[data + 4 + length + i] = char(sum >> (24 - 8 * i));
    }
    return file;
}

class DrawingTest : public EngineTest
{
protected:
    ColorLayer* block(Node& parent, Color color, Rect place, int z = 0)
    {
        auto layer = make<ColorLayer>(color, Size{place.width, place.height});
        layer->setPosition(place.x, place.y);
        return parent.add(layer, z);
    }
    Sprite* sprite(float x, float y)
    {
        auto sprite = make<Sprite>(fourFields());
        sprite->setAnchor(0, 0);
        sprite->setPosition(x, y);
        return m_layer->add(sprite);
    }
    // Goes through a PNG file and converts to RGBA32, whose byte order at() relies on. A failed
    // ASSERT leaves only this method, and m_shot then keeps what it held before.
    void shoot()
    {
        const std::string path = m_folder + "/shot.png";
        ASSERT_TRUE(savePicture(path));
        SDL_Surface* loaded = IMG_Load(path.c_str());
        ASSERT_NE(loaded, nullptr);
        m_shot.reset(SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0));
        SDL_FreeSurface(loaded);
    }
    // Rows of the picture start at the top, the stage's y at the bottom: with 480 rows, y = 0
    // reads row 479. The range isn't checked, so x and y must lie inside the picture.
    Color at(int x, int y) const
    {
        Color color;
        const auto* row = static_cast<const uint8_t*>(m_shot->pixels) + (m_shot->h - 1 - y) * m_shot->pitch;
        memcpy(&color, row + 4 * x, 4);
        return color;
    }
    struct Free
    {
        void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
    };
    std::unique_ptr<SDL_Surface, Free> m_shot;
};

} // namespace

namespace engine {

// GoogleTest finds this through the argument's namespace, so it must stand in engine. Alpha isn't
// printed.
void PrintTo(Color c, std::ostream* out)
{
    *out << int(c.r) << "," << int(c.g) << "," << int(c.b);
}

} // namespace engine

TEST_F(DrawingTest, PicturesLandWhereTheyBelong)
{
    sprite(0, 0);
    sprite(30, 0)->setFlipX(true);
    sprite(60, 0)->setFlipY(true);
    sprite(90, 0)->setRect({10, 0, 10, 10});  // the green quarter
    // Rects count from the top of the picture. Only 10 by 20 of these 30 by 30 pixels exist, so
    // (405, 25) is green while (415, 25) and (405, 5) stay black.
    sprite(400, 0)->setRect({10, 0, 30, 30}); // more than there is
    Sprite* turned = sprite(120, 20);
    // Turning about the corner at (120, 20) brings the picture to x 120 to 140 and y 0 to 20. Its
    // upper left field, red, comes to the upper right, so (135, 15) is red and (135, 5) green.
    turned->setRotation(90); // clockwise: left becomes up
    Sprite* tiled = sprite(200, 0);
    auto repeating = fourFields();
    repeating->setRepeat(true);
    tiled->setTexture(repeating);
    tiled->setRect({0, 0, 50, 30});
    Sprite* large = sprite(300, 0);
    large->setScale(10);
    large->setPosition(-100000, 0); // far away
    shoot();
    struct Case
    {
        int x, y;
        Color color;
    };
    const Case cases[] = {
        {5, 15, kRed},     {15, 15, kGreen},  {5, 5, kBlue},    {15, 5, kBlack},   {45, 15, kRed},
        {35, 15, kGreen},  {65, 5, kRed},     {65, 15, kBlue},  {95, 5, kGreen},   {105, 5, kBlack},
        {135, 15, kRed},   {135, 5, kGreen},  {125, 15, kBlue}, {205, 25, kRed},   {235, 25, kGreen},
        {245, 25, kRed},   {205, 5, kRed},    {205, 15, kBlue}, {255, 25, kBlack}, {300, 5, kBlack},
        {405, 25, kGreen}, {415, 25, kBlack}, {405, 5, kBlack},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(at(c.x, c.y), c.color) << c.x << " " << c.y;
    }
}

// Small pictures share textures, and none may show its neighbours there, at any size.
TEST_F(DrawingTest, PicturesThatShareATextureStayApart)
{
    constexpr Color kColors[] = {kRed, kGreen, kBlue, kWhite};
    constexpr float kScales[] = {1, 3.3f, 0.6f, 0.3f};
    constexpr int kPictures = 80;
    std::vector<std::pair<Sprite*, Color>> shown(kPictures);
    for (int round = 0; round < 3; ++round) { // later ones take the places of earlier ones
        for (int i = 0; i < kPictures; ++i) {
            if (round > 0 && i % 3 != round) {
                continue;
            }
            auto& [sprite, color] = shown[size_t(i)];
            if (sprite) {
                sprite->removeFromParent();
            }
            color = kColors[(i + round) % 4];
            sprite = m_layer->add(make<Sprite>(plain(12 + i % 7, 12 + (i + round) % 5, color)));
            sprite->setAnchor(0, 0);
            sprite->setScale(kScales[i % 4]);
            // Ten columns of 80 and eight rows of 60 fill the stage. No picture gets larger than
            // 18 * 3.3 = 59.4 by 16 * 3.3 = 52.8, so none covers another.
            sprite->setPosition(float(i % 10 * 80), float(i / 10 * 60));
        }
        shoot();
    }
    for (const auto& [sprite, color] : shown) {
        const Rect box = sprite->box();
        EXPECT_EQ(at(int(box.x), int(box.y)), color);
        // The last pixel whose centre the picture covers: a right edge at 59.4 gives ceil(57.9) =
        // 58, which has its centre at 58.5.
        EXPECT_EQ(at(int(std::ceil(box.right() - 1.5f)), int(std::ceil(box.top() - 1.5f))), color);
    }
    EXPECT_LT(view().batches(), 50); // small copies lie on another page
}

TEST_F(DrawingTest, WhatLiesUnderTheGroundIsNotDrawn)
{
    block(*m_layer, kRed, {0, 0, 800, 480});
    const Ref<Texture> ground = plain(600, 500, kGreen);
    Sprite* left = m_layer->add(make<Sprite>(ground));
    Sprite* right = m_layer->add(make<Sprite>(ground));
    // 600 wide about their middles, the two end at 400.3 and begin at 399.7, so together they
    // cover the stage and the red block needs no drawing. Moved to 90, the left one ends at 390
    // and red shows up to 399.7.
    left->setPosition(100.3f, 240);
    right->setPosition(699.7f, 240);
    shoot();
    EXPECT_EQ(view().batches(), 1);
    EXPECT_EQ(at(399, 0), kGreen);
    left->setPosition(90, 240); // opens a gap
    shoot();
    EXPECT_EQ(view().batches(), 2);
    EXPECT_EQ(at(395, 5), kRed);
    EXPECT_EQ(at(405, 5), kGreen);
}

TEST_F(DrawingTest, PicturesComeBackWhenTheGpuHasLostThem)
{
    sprite(0, 0);
    m_layer->add(make<Sprite>("res/flag_start.png"))->setPosition(200, 100);
    m_layer->add(make<Text>("lost", 20.0f))->setPosition(300, 100);
    shoot();
    const auto before = std::move(m_shot);
    const int number = view().number();
    // SDL's own event for lost textures. The view's number must change, and equal bytes show that
    // pictures from pixels, from a file and from text have all come back.
    SDL_Event lost{SDL_RENDER_DEVICE_RESET};
    SDL_PushEvent(&lost);
    shoot();
    EXPECT_NE(view().number(), number);
    EXPECT_EQ(at(5, 15), kRed);
    EXPECT_EQ(memcmp(before->pixels, m_shot->pixels, size_t(m_shot->pitch * m_shot->h)), 0);
}

TEST_F(DrawingTest, OpacityPassesFromLayoutNodesOnly)
{
    struct Case
    {
        bool passes;
        int own, above;
        int seen; // red of a white child
    };
    // A group that doesn't pass opacity spares the child its own value, yet hands on what comes
    // from above: in the last case the group is clear itself and its child is still seen at 128.
    const Case cases[] = {
        {false, 0, 255, 255}, {true, 0, 255, 0}, {true, 128, 255, 128}, {false, 0, 128, 128}};
    for (int i = 0; i < 4; ++i) {
        auto root = make<Node>();
        root->setPassesOpacity(true);
        root->setOpacity(cases[i].above);
        m_layer->add(root);
        Node* group = root->add(make<Node>());
        group->setPassesOpacity(cases[i].passes);
        group->setOpacity(cases[i].own);
        group->setColor(kRed); // never passes down
        block(*group, kWhite, {20.0f * float(i), 0, 20, 20});
    }
    shoot();
    for (int i = 0; i < 4; ++i) {
        EXPECT_NEAR(at(20 * i + 10, 10).r, cases[i].seen, 1) << i;
        EXPECT_EQ(at(20 * i + 10, 10).r, at(20 * i + 10, 10).g) << i;
    }
}

TEST_F(DrawingTest, OrderClippingAndBlending)
{
    block(*m_layer, kRed, {0, 0, 100, 100}, 2);
    block(*m_layer, kBlue, {0, 0, 200, 100}, 1);
    auto view = make<ScrollView>();
    view->setPosition(300, 0);
    view->setSize({50, 50});
    m_layer->add(view);
    block(*view, kGreen, {-20, -20, 200, 200});
    Sprite* light = sprite(400, 0);
    light->setScale(2);
    block(*m_layer, kGrey, {400, 0, 40, 40}, -1);
    light->setAdditive(true);
    light->setOpacity(0);
    shoot();
    EXPECT_EQ(at(50, 50), kRed);
    EXPECT_EQ(at(150, 50), kBlue);
    EXPECT_EQ(at(310, 49), kGreen);
    EXPECT_EQ(at(310, 51), kBlack);
    EXPECT_EQ(at(351, 10), kBlack);
    EXPECT_EQ(at(410, 30), kGrey);
    light->setOpacity(255);
    light->setTexture(fourFields()); // blending stays
    shoot();
    // The sprite's red field is added to the grey: 128 + 255 stops at 255, the other two stay at
    // 128.
    EXPECT_EQ(at(410, 30), (Color{255, 128, 128}));
}

TEST_F(DrawingTest, SpritesWithoutPictureStayMeasurable)
{
    Sprite none("res/missing.png");
    EXPECT_EQ(none.size(), (Size{1, 1}));
    file("broken.png", "\x89PNG\r\n\x1a\nnonsense");
    file("huge.png", pngFile(4097, 1, kRed));
    Sprite kept(fourFields());
    for (const char* name : {"", "res/missing.png", "broken.png", "huge.png"}) {
        EXPECT_FALSE(kept.setTexture(name)) << name;
    }
    EXPECT_EQ(kept.size(), (Size{20, 20}));
    kept.setRect({0, 0, 10, 10});
    EXPECT_EQ(kept.size(), (Size{10, 10}));
    kept.setTexture(fourFields()); // back to the whole picture
    EXPECT_EQ(kept.size(), (Size{20, 20}));
}

TEST_F(DrawingTest, APictureThatProvesDamagedWhenItIsDrawnGivesWayToTheAppsOwn)
{
    const char* name = "res/bg/field_0_1.png"; // grass
    const Size own = textures().load(name)->size();
    // Else the cache would answer with the picture just loaded, and the damaged one would not be
    // tried.
    textures().dropAll();
    // Slashes of a resource's name become underscores in the writable folder, which is searched
    // before the resources.
    file("res_bg_field_0_1.png", hollowPng(200, 100));
    auto* sprite = m_layer->add(make<Sprite>(name));
    ASSERT_EQ(sprite->size(), (Size{200, 100}));
    sprite->setPosition(100, 50);
    shoot();
    EXPECT_GT(at(5, 5).g, 100); // as large as was promised
    EXPECT_GT(at(195, 95).g, 100);
    EXPECT_EQ(at(205, 95), kBlack);
    EXPECT_EQ(textures().load(name)->size(), own);
}

TEST_F(DrawingTest, CapturesAnswerLaterAndFeedTheCache)
{
    block(*m_layer, kRed, {0, 0, 800, 480});
    std::string path;
    director().capture("capture.png", [&](bool saved, const std::string& full) {
        EXPECT_TRUE(saved);
        path = full;
    });
    // frames() asks for no drawing here; the waiting capture makes this frame draw, and the answer
    // comes with the next one.
    frames(1); // drawn for its sake
    EXPECT_EQ(path, "");
    frames(1);
    EXPECT_EQ(path, files().writableDir() + "capture.png");

    Texture* texture = textures().load("capture.png");
    ASSERT_NE(texture, nullptr);
    EXPECT_EQ(texture->size(), (Size{800, 480}));
    EXPECT_EQ(textures().load("capture.png"), texture);
    // The reference keeps the picture in use, so dropUnused() leaves it, while drop() forgets it
    // all the same. It also keeps the old address taken, without which the last comparison could
    // meet a new texture at the same place.
    const Ref<Texture> used = texture;
    textures().dropUnused();
    EXPECT_EQ(textures().load("capture.png"), texture);
    textures().drop("capture.png");
    EXPECT_NE(textures().load("capture.png"), texture);
}

// A part that is missing is neither waited for nor made up.
TEST_F(DrawingTest, APictureThatEndsTooEarlyIsNone)
{
    const Surface photo(SDL_CreateRGBSurfaceWithFormat(0, 20, 20, 24, SDL_PIXELFORMAT_RGB24));
    for (int i = 0; i < photo->h * photo->pitch; ++i) {
        static_cast<uint8_t*>(photo->pixels)[i] = uint8_t(i * i);
    }
    const struct
    {
        std::string file;
        size_t end; // mark behind the last pixel
        size_t behindHead;
        std::string note;
    } cases[] = {{fileOf(photo.get(), false), 12, 33, std::string("\0\0\0\4tEXta\0bcSUM?", 16)},
                 {fileOf(photo.get(), true), 4, 2, "\xFF" + part('\xFE', "note")},
                 {jpegInScans(8), 2, 2, part('\xE1', "note")}};
    for (const auto& [file, end, behindHead, note] : cases) {
        // Each beginning of the file that lacks more than the end mark must be refused.
        for (size_t length = 0; length + end < file.size(); ++length) {
            EXPECT_FALSE(Texture::fromImage(file.substr(0, length))) << length << " of " << file.size();
        }
        std::string noted = file + "more";
        // A foreign part behind the head and bytes after the end must not disturb. The PNG's note
        // even has the letters "SUM?" where its checksum belongs.
        EXPECT_TRUE(Texture::fromImage(noted.insert(behindHead, note)));
    }
    EXPECT_FALSE(Texture::fromImage(jpegInScans(1000))); // each takes its time
}

TEST_F(DrawingTest, PhotosAreMadeAsSmallAsTheirFrameNeeds)
{
    const std::string photo = files().read("res/profile/face_0.png").value_or("");
    const auto sideOf = [](const std::string& image) { return int(Texture::fromImage(image)->size().width); };
    const int side = sideOf(photo);
    EXPECT_EQ(Texture::smallerPhoto(photo, side), photo);
    EXPECT_NEAR(sideOf(Texture::smallerPhoto(photo, side / 4)), side / 4, 1);

    // As a camera's: red above, blue below.
    const Surface large(SDL_CreateRGBSurfaceWithFormat(0, 4000, 3000, 24, SDL_PIXELFORMAT_RGB24));
    const SDL_Rect upper{0, 0, 4000, 1500};
    SDL_FillRect(large.get(), nullptr, SDL_MapRGB(large->format, 0, 0, 255));
    SDL_FillRect(large.get(), &upper, SDL_MapRGB(large->format, 255, 0, 0));
    std::string camera = fileOf(large.get(), true);
    const Ref<Texture> small = Texture::fromImage(Texture::smallerPhoto(camera, 180));
    ASSERT_TRUE(small);
    // A sixteenth of the camera's size: 4000 / 16 = 250 and 3000 / 16 = 187.5, rounded up. The
    // shorter side still fills the 180 asked for.
    EXPECT_EQ(small->size(), (Size{250, 188}));
    EXPECT_EQ(Texture::fromImage(camera)->size(), (Size{500, 375}));
    const Surface pixels(small->pixels());
    const auto* bytes = static_cast<const uint8_t*>(pixels->pixels);
    EXPECT_GT(bytes[0], 240);
    // Row 187 is the last of 188, and offset 2 is the blue of its first pixel.
    EXPECT_GT(bytes[187 * pixels->pitch + 2], 240);
    const size_t tables = camera.find("\xFF\xDB");
    // A part's length counts its own two bytes, so 1 is impossible and the photo is refused with
    // an empty string.
    camera.replace(tables + 2, 2, "\0\1", 2); // too short a length
    EXPECT_EQ(Texture::smallerPhoto(camera, 180), "");
}

TEST_F(DrawingTest, NineSlicesKeepTheirCorners)
{
    struct Sliced : Node
    {
        Ref<Texture> texture = fourFields();
        void draw(Canvas& canvas) override
        {
            // Borders of 9 leave 2 pixels in the middle, one of each field, which stretch over 82:
            // red up to x = 50, green beyond.
            canvas.nineSlice(*texture, {0, 0, 20, 20}, {0, 0, 100, 60}, {9, 9, 9, 9});
        }
    };
    m_layer->add(make<Sliced>());
    shoot();
    EXPECT_EQ(at(4, 55), kRed);
    EXPECT_EQ(at(95, 55), kGreen);
    EXPECT_EQ(at(4, 4), kBlue);
    EXPECT_EQ(at(20, 55), kRed); // the middle stretches
    EXPECT_EQ(at(80, 55), kGreen);
    EXPECT_EQ(at(95, 4), kBlack);
}
