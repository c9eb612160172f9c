/*
 * Brings the installed resource packs up to a target version, one version at a time. A timer and
 * the HTTP replies drive it: the first request gives the number of parts of a pack, the next ones
 * fetch the parts in order and append them to one zip file, and the timer then unpacks that file a
 * few entries per tick. A version is recorded in the settings only after its last entry is done.
 * After the last version the town's scene takes over.
 */
#include "start/download.h"

#include "engine/director.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/settings.h"
#include "engine/texture.h"
#include "phone/bridges.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/notice.h"

#include <minizip/unzip.h>

#include <algorithm>
#include <cstdint>
#include <fstream>

namespace {

constexpr const char* kArchive = "load.zip";
constexpr const char* kUnfinished = "load.part"; // the entry that is being unpacked
constexpr int kStorageLeft = 16;                 // megabytes that a pack leaves to the phone
constexpr float kTickSeconds = 0.03f;
constexpr int kFirstTick = 30; // the screen stands still until then
constexpr int kEntriesPerTick = 5;
constexpr double kFastFrame = 1.0 / 600, kFrame = 1.0 / 30;
constexpr int kTownLoaded = 100; // loading step of the town

constexpr int kLayoutZ = 100;
constexpr float kLeaveSeconds = 0.5f;

gameDownload* live = nullptr;

// 7 → "load.zip.007", 100 → "load.zip.0100"
std::string partName(int part)
{
    return std::string("/load.zip.0") + (part < 10 ? "0" : "") + std::to_string(part);
}

// Packs come from outside: no entry may leave the folder or take the place of the game's own files.
bool isWanted(const std::string& entry, const std::string& file)
{
    // A folder shows only in the entry's name, where the slash at the end is still there. The
    // other tests take the flattened name that would be written: "a/../b" arrives here as
    // "a_.._b", one plain name.
    return !entry.ends_with('/') && !file.empty() && file.find('\0') == file.npos && file != "." &&
           file != ".." && !engine::Files::isReserved(file) &&
           !(file.starts_with("master_") && file.ends_with(".json"));
}

} // namespace

// A pack that is being unpacked, entry by entry.
class gameDownload::Archive
{
public:
    explicit Archive(const std::string& path) : m_zip(unzOpen64(path.c_str()))
    {
        // m_entries stays at -1 when the file can't be opened or read as an archive. A pack with 0
        // entries is readable.
        unz_global_info64 info;
        if (m_zip && unzGetGlobalInfo64(m_zip, &info) == UNZ_OK) {
            m_entries = int(info.number_entry);
        }
    }
    ~Archive()
    {
        if (m_zip) {
            unzClose(m_zip);
        }
    }
    Archive(const Archive&) = delete;
    Archive& operator=(const Archive&) = delete;

    bool readable() const { return m_entries >= 0; }
    int entries() const { return m_entries; }
    int done() const { return m_done; }
    bool lacksRoom() const { return m_lacksRoom; }

    // Writes the next entry under its name with "_" for "/". False when it can't be read or written.
    bool unpackNext()
    {
        // An opened archive already stands at its first entry, so only later calls move on.
        if (m_done > 0 && unzGoToNextFile(m_zip) != UNZ_OK) {
            return false;
        }
        // Asked twice: first for the length of the name, then for the name itself into a string of
        // that length.
        unz_file_info64 info;
        if (unzGetCurrentFileInfo64(m_zip, &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) {
            return false;
        }
        std::string entry(info.size_filename, '\0');
        if (unzGetCurrentFileInfo64(m_zip, &info, entry.data(), entry.size(), nullptr, 0, nullptr, 0) !=
            UNZ_OK) {
            return false;
        }
        ++m_done;
        std::string file = Replace(entry, "/", "_");
        // An unwanted entry is skipped and still counts as done. A wanted one gets its final name
        // only after it was read whole, so a broken entry doesn't replace an existing file.
        return !isWanted(entry, file) || (read() && engine::files().rename(kUnfinished, file));
    }

private:
    // Block by block: an entry may be larger than it says, than the memory and than the storage.
    bool read()
    {
        // Megabytes become bytes: with 20 free, 4 may be used, which is 4194304 bytes. With less
        // than 16 free the value is negative and the first block ends the loop.
        std::int64_t left = std::int64_t{CaptureBridge::checkDiskSize() - kStorageLeft} << 20;
        if (unzOpenCurrentFile(m_zip) != UNZ_OK) {
            return false;
        }
        std::ofstream out(engine::files().writableDir() + kUnfinished, std::ios::binary | std::ios::trunc);
        char block[1 << 16];
        int count = 0;
        while ((count = unzReadCurrentFile(m_zip, block, sizeof block)) > 0 && count <= left) {
            out.write(block, count);
            left -= count;
        }
        out.close();
        // The loop leaves 0 at the end of the entry, a negative count after a read error and a
        // positive one when the room ran out.
        m_lacksRoom = count > left || !out;
        // The close stands first so that it runs in every case. It can tell a wrong checksum only
        // for an entry read to its end, hence the test of count as well.
        const bool whole = unzCloseCurrentFile(m_zip) == UNZ_OK && count == 0; // tests the checksum
        if (!whole || !out) {
            engine::files().remove(kUnfinished);
        }
        return whole && out;
    }

    unzFile m_zip;
    int m_entries = -1;
    int m_done = 0;
    bool m_lacksRoom = false;
};

// From 170 to 173 there are 6 steps. m_version must stay declared before m_steps, which is
// computed from it.
gameDownload::gameDownload(int target)
    : m_version(engine::settings().getInt("res_ver")), m_target(target), m_steps(2 * (target - m_version))
{
    live = this;
    m_screen.show(*this, kLayoutZ);
    showProgress(0, 1);
    showSteps();
    every(kTickSeconds, "updateScene", [this](float) { updateScene(); });
    engine::director().setFrameInterval(kFastFrame);
}

gameDownload::~gameDownload()
{
    // A newer screen may have registered itself already and must stay registered.
    if (live == this) {
        live = nullptr;
    }
}

engine::Ref<engine::Scene> gameDownload::createScene(int target)
{
    return engine::Scene::with(engine::make<gameDownload>(target));
}

gameDownload* gameDownload::sharedDownloadScene()
{
    return live;
}

// --- fetching --------------------------------------------------------------------------------------

void gameDownload::dl_test()
{
    engine::HttpRequest request;
    request.url = mynetdata->server_url_res + "resource/load" + std::to_string(m_version + 1) +
                  (!inEnglish() ? "" : "_en") + (m_fetchesParts ? partName(m_part) : "/load.dat");
    engine::http().send(std::move(request),
                        [self = engine::Weak(this)](const engine::HttpResponse& response) {
                            if (self) {
                                self->onHttpRequestCompleted(response);
                            }
                        });
    m_state = Downloading;
}

void gameDownload::onHttpRequestCompleted(const engine::HttpResponse& response)
{
    constexpr int kNotFound = 404;
    // From the second part on, a missing part is taken as the end of the pack. Without a first
    // part there is nothing to unpack, so that is an error.
    if (response.status == kNotFound && m_fetchesParts && m_part > 1) {
        startUnpacking(); // the number of parts said too much
    } else if (!response.success || response.status != 200) {
        // Nothing is reset here: another dl_test asks for the same part again, and the parts
        // already appended are kept.
        showError();
    } else if (m_fetchesParts) {
        takePart(response.body);
    } else {
        takePartCount(response.body);
    }
}

void gameDownload::takePartCount(const std::string& body)
{
    m_parts = stoiEX(body);
    if (m_parts < 1) {
        packFailed();
        return;
    }
    m_part = 1;
    m_fetchesParts = true;
    // takePart appends, so the rest of an earlier pack must go before the first part arrives.
    engine::files().remove(kArchive);
    dl_test();
}

void gameDownload::takePart(const std::string& body)
{
    if (!engine::files().append(kArchive, body)) {
        packFailed(true);
        return;
    }
    // With 3 parts the counter reaches 4 after the last one, and unpacking starts.
    if (++m_part <= m_parts) {
        dl_test();
        return;
    }
    startUnpacking();
}

void gameDownload::startUnpacking()
{
    ++m_stepsDone;
    m_state = Unpacking;
    m_archive = std::make_unique<Archive>(engine::files().writableDir() + kArchive);
    if (!m_archive->readable()) {
        packFailed();
    }
}

// The version starts over at its number of parts; the installed one stays as it was.
void gameDownload::packFailed(bool lacksRoom)
{
    m_archive.reset();
    // Without this state the next tick would call unpack on the archive just dropped. The timer
    // sends nothing from here; dl_test has to be called to go on.
    m_state = Stopped;
    m_fetchesParts = false;
    // A pack that was fetched but not unpacked loses its step again: 3 becomes 2, while an even
    // count stays.
    m_stepsDone -= m_stepsDone % 2;
    showError(lacksRoom);
}

void gameDownload::showError(bool lacksRoom)
{
    Notice notice = lacksRoom ? noRoomNotice() : connectionErrorNotice();
    notice.kind = DIALOG_DOWNLOAD_ERROR;
    showNotice(this, Z_NOTICE, notice);
}

// --- a tick ----------------------------------------------------------------------------------------

void gameDownload::updateScene()
{
    if (m_ticks < kFirstTick) {
        ++m_ticks;
        return;
    }
    if (m_state == Waiting) {
        dl_test();
    }
    if (m_state == Unpacking) {
        unpack();
    } else if (m_state == Downloading) {
        // m_part is the part on its way, so the first of four already shows 25 percent.
        showProgress(m_fetchesParts ? m_part : 0, m_parts);
    }
    showSteps();
    m_screen.drift();
}

void gameDownload::unpack()
{
    for (int i = 0; i < kEntriesPerTick && m_archive->done() < m_archive->entries(); ++i) {
        if (!m_archive->unpackNext()) {
            // packFailed drops the archive, so the loop must be left at once.
            packFailed(m_archive->lacksRoom());
            return;
        }
    }
    showProgress(m_archive->done(), m_archive->entries());
    if (m_archive->done() == m_archive->entries()) {
        // Closes the zip file before versionDone, since the next version removes it.
        m_archive.reset();
        versionDone();
    }
}

void gameDownload::versionDone()
{
    engine::Settings& settings = engine::settings();
    settings.setInt("last_language", mynetdata->lang_type);
    // Stored after each version, so an interrupted update goes on from the last finished one.
    settings.setInt("res_ver", m_version + 1);
    settings.flush();
    ++m_version;
    ++m_stepsDone;
    m_fetchesParts = false;
    if (m_version < m_target) {
        dl_test();
        return;
    }
    m_state = Stopped;
    engine::textures().dropAll();
    if (mydata->frame_step == kTownLoaded) {
        engine::director().setFrameInterval(kFrame);
    }
    engine::director().replace(gameScene::createScene(), kLeaveSeconds);
}

void gameDownload::showProgress(int done, int total)
{
    // 3 of 8 gives 37, 7 of 5 is held at 100, and a total of 0 gives 0.
    int percent = total > 0 ? int(100LL * std::min(done, total) / total) : 0;
    m_screen.showPercent(percent);
}

void gameDownload::showSteps()
{
    m_screen.showMessage(localText("ls01036", "ダウンロード中なのじゃ") + "\n\n" +
                         localText("ls01037", "※通信環境によって完了までに時間が\nかかる場合があります。\n"
                                              "※WiFi環境でのダウンロードを\nお勧めします。\n\n"
                                              "データダウンロード中・・・現在") +
                         " " + std::to_string(m_stepsDone) + " / " + std::to_string(m_steps));
}
