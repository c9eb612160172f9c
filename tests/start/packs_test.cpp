/*
 * Feeds the download scene with archives made on the spot and checks what it installs. pack()
 * builds a zip with one entry, the scripted network hands out the number of parts and then the
 * parts, and the result shows in the stored version, in the notice and in the files left in the
 * writable folder. Each case runs in a game of its own.
 */
#include "engine/director.h"
#include "engine/files.h"
#include "engine/settings.h"
#include "records/session.h"
#include "standin/desktop/driver.h"
#include "start/download.h"

#include <gtest/gtest.h>
#include <minizip/zip.h>

#include <filesystem>

namespace {

std::string pack(const std::string& entry, const std::string& bytes)
{
    const std::string path = engine::files().writableDir() + "made.zip";
    zipFile zip = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
    const zip_fileinfo info{};
    // Deflate shrinks a run of equal letters to a small fraction, so the megabyte cases download
    // little and are decided by their unpacked size.
    zipOpenNewFileInZip(zip, entry.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, Z_BEST_SPEED);
    zipWriteInFileInZip(zip, bytes.data(), unsigned(bytes.size()));
    zipCloseFileInZip(zip);
    zipClose(zip, nullptr);
    std::string made = engine::files().read("made.zip").value_or("");
    // The tests list this folder afterwards, so the helper leaves nothing in it.
    engine::files().remove("made.zip");
    return made;
}

// Packs come from outside: neither their sizes nor their names can be trusted.
TEST(Packs, TakeOnlyTheRoomAndTheNamesThatAreTheirs)
{
    constexpr std::size_t kMegabyte = 1 << 20;
    // With 17 free and 16 kept, one megabyte is left: 1048576 bytes fit exactly and one more
    // doesn't. Slashes in names become underscores, so "../a.png" ends up inside the folder as
    // ".._a.png". A table is installed without leaving a file of that kind.
    const struct
    {
        const char* name;
        int free; // megabytes; 16 stay free
        const char* entry;
        std::size_t size;
        bool installed;
        const char* file; // that is there afterwards
    } cases[] = {{"fits", 17, "res/a.png", kMegabyte, true, "res_a.png"},
                 {"larger than the room", 17, "res/a.png", kMegabyte + 1, false, nullptr},
                 {"full storage", 16, "res/a.png", 1, false, nullptr},
                 {"a table of the game", 100, "master/object.json", 1, true, nullptr},
                 {"another folder", 100, "../a.png", 1, true, ".._a.png"}};
    for (const auto& c : cases) {
        auto net = std::make_shared<standin::ScriptedHttp>();
        standin::Driver game{{.http = net}};
        game.frames(125); // to the title
        game.phone().answer("ongetDiskSpace", c.free);
        const std::string zip = pack(c.entry, std::string(c.size, 'x'));
        engine::settings().setInt("res_ver", 1);
        engine::director().replace(gameDownload::createScene(3));
        // The answers are laid out in advance in the order of the requests: first the number of
        // parts, then the part.
        net->answer(standin::ScriptedHttp::text("1"));
        net->answer(standin::ScriptedHttp::text(zip));
        // Either outcome ends the wait, so a refused pack doesn't run into the time limit.
        EXPECT_TRUE(game.until([] {
            return engine::settings().getInt("res_ver") > 1 || mynetdata->dialog_count > 0;
        })) << c.name;

        EXPECT_EQ(engine::settings().getInt("res_ver"), c.installed ? 2 : 1) << c.name;
        EXPECT_EQ(mynetdata->dialog_count, c.installed ? 0 : 1) << c.name;
        if (!c.installed) {
            EXPECT_TRUE(game.text("Message_text").text.starts_with("ストレージ容量が一杯です")) << c.name;
        }
        std::string left;
        for (const auto& file : std::filesystem::directory_iterator(engine::files().writableDir())) {
            const std::string name = file.path().filename().string();
            // The game's own files don't count, except load.part, which would be the rest of a
            // broken download. The names are strung together, so an unexpected second file shows
            // as well.
            left += engine::Files::isReserved(name) && name != "load.part" ? "" : name;
        }
        EXPECT_EQ(left, c.file ? c.file : "") << c.name;
    }
}

TEST(Packs, AreUnpackedWhenFewerPartsCameThanWereNamed)
{
    auto net = std::make_shared<standin::ScriptedHttp>();
    standin::Driver game{{.http = net}};
    game.frames(125);
    const std::string zip = pack("res/a.png", "x");
    engine::settings().setInt("res_ver", 1);
    engine::director().replace(gameDownload::createScene(3));
    net->answer(standin::ScriptedHttp::text("2"));
    net->answer(standin::ScriptedHttp::text(zip));
    // A 404 ends the series and what came before it is installed, whereas a part that gets no
    // answer at all brings a notice.
    net->answer(standin::ScriptedHttp::text("not found", 404));
    EXPECT_TRUE(game.until([] { return engine::settings().getInt("res_ver") == 2; }));
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

} // namespace
