#pragma once

#include "standin/server/world.h"

namespace standin {

constexpr int kAppPackVersion = 170;              // what the app was shipped with
constexpr int kPackVersion = kAppPackVersion + 1; // so that a download always takes place

// What is fetched without a session: resource packs, profile pictures, web pages.
class Files
{
public:
    explicit Files(std::string resourceDir) : m_resourceDir(std::move(resourceDir)) {}

    // "load171/load.dat", "load171_en/load.zip.001"; empty = there is no such file
    std::string pack(const std::string& path);
    std::string profilePicture(const World& world, const std::string& dispUserId) const; // Base64

private:
    const std::string& archive(bool english);

    std::string m_resourceDir;
    std::string m_archives[2];
};

std::string webPage(const World& world, const std::string& path, bool english);
std::string shortDate(const std::string& date); // as the pages have it

} // namespace standin
