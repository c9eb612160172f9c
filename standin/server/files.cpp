/*
 * Builds resource packs and profile pictures from the resource directory. pack() checks a
 * requested path and cuts one slice out of the zip that archive() writes to a temporary file,
 * reads back and keeps in memory, one for each language. A filled archive stays as it is for the
 * life of the object, so pictures changed on disk later do not reach it. profilePicture() does not
 * touch the archives and reads its file at each call.
 */
#include "standin/server/files.h"

#include "standin/server/wire.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <minizip/zip.h>
#include <sstream>
#include <unistd.h>

namespace standin {

namespace {

constexpr int kPackParts = 3;
constexpr unsigned kFaces = 120; // among the resources

// A file that cannot be opened gives an empty string, not an error.
std::string readFile(const std::filesystem::path& path)
{
    std::ifstream in(path, std::ios::binary);
    std::stringstream bytes;
    bytes << in.rdbuf();
    return bytes.str();
}

void addEntry(zipFile zip, const std::string& name, const std::string& bytes)
{
    zip_fileinfo info{};
    if (zipOpenNewFileInZip(zip, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                            Z_DEFAULT_COMPRESSION) == ZIP_OK) {
        zipWriteInFileInZip(zip, bytes.data(), static_cast<unsigned>(bytes.size()));
        zipCloseFileInZip(zip);
    }
}

std::string replaceAll(std::string text, const std::string& from, const std::string& to)
{
    // The search goes on behind the inserted text, so a replacement that contains the pattern is
    // not replaced again. The pattern must not be empty, or the loop would not end.
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size()) {
        text.replace(at, from.size(), to);
    }
    return text;
}

} // namespace

// The title screen's pictures, and those with words that have one name in both languages. The Japanese pack
// brings the latter too: the game keeps what the English one left.
const std::string& Files::archive(bool english)
{
    std::string& bytes = m_archives[english];
    if (!bytes.empty()) {
        return bytes;
    }
    std::string path = (std::filesystem::temp_directory_path() / "brickhaven-pack-XXXXXX").string();
    int file = mkstemp(path.data());
    // The cached string stays empty, so the next request tries again.
    if (file < 0) {
        return bytes;
    }
    // mkstemp has put the real name into path; zipOpen opens the file by that name itself.
    close(file);
    if (zipFile zip = zipOpen(path.c_str(), APPEND_STATUS_CREATE)) {
        addEntry(zip, "res/pack_version.txt", std::to_string(kPackVersion) + "\n");
        std::string folder = english ? "res/en/login" : "res/login";
        // With the error code, a folder that cannot be opened gives an empty loop instead of an
        // exception.
        std::error_code error;
        for (const auto& entry : std::filesystem::directory_iterator(m_resourceDir + "/" + folder, error)) {
            if (entry.path().extension() == ".png") {
                addEntry(zip, folder + "/" + entry.path().filename().string(), readFile(entry.path()));
            }
        }
        const std::filesystem::path resources = m_resourceDir, twins = resources / "packs/en";
        for (const auto& entry : std::filesystem::recursive_directory_iterator(twins, error)) {
            if (entry.path().extension() == ".png") {
                std::string name = entry.path().lexically_relative(twins).generic_string();
                addEntry(zip, name, readFile((english ? twins : resources) / name));
            }
        }
        // Closing writes the zip's central directory, so it has to come before the file is read
        // back.
        zipClose(zip, nullptr);
    }
    bytes = readFile(path);
    std::filesystem::remove(path);
    return bytes;
}

std::string Files::pack(const std::string& path)
{
    std::string folder = "load" + std::to_string(kPackVersion);
    bool english = path.starts_with(folder + "_en/");
    if (!english && !path.starts_with(folder + "/")) {
        return {};
    }
    std::string name = path.substr(path.find('/') + 1);
    if (name == "load.dat") {
        return std::to_string(kPackParts);
    }
    constexpr const char* kPart = "load.zip.00";
    int part = name.starts_with(kPart) ? std::atoi(name.c_str() + std::string(kPart).size()) : 0;
    if (part < 1 || part > kPackParts) {
        return {};
    }
    const std::string& bytes = archive(english);
    // Rounded up: 10 bytes give slices of 4, 4 and 2. With 1 byte, part 3 would start at 2, beyond
    // the end, where substr throws; min moves it to 1 and the slice is empty.
    size_t size = (bytes.size() + kPackParts - 1) / kPackParts;
    return bytes.substr(std::min(bytes.size(), size * static_cast<size_t>(part - 1)), size);
}

// A picture that the player has sent, else one of the drawn faces: everybody has his own.
std::string Files::profilePicture(const World& world, const std::string& dispUserId) const
{
    if (dispUserId == world.player.disp_user_id && !world.player.picture.empty()) {
        return world.player.picture;
    }
    const Neighbour* other = world.neighbour(dispUserId);
    // The remainder keeps the file number within 1 to 120: number 119 gives 120.png, number 120
    // gives 1.png.
    const unsigned face = other ? static_cast<unsigned>(other->number) : std::hash<std::string>()(dispUserId);
    const std::string file = m_resourceDir + "/players/" + std::to_string(face % kFaces + 1) + ".png";
    return replaceAll(encodeBase64(readFile(file)), "+", "###plus###");
}

} // namespace standin
