#pragma once

#include "widgets/loading_background.h"

#include <memory>

namespace engine {
struct HttpResponse;
}

// Fetches the missing resource packs one version after the other, unpacks them and opens the town.
class gameDownload : public engine::Layer
{
public:
    explicit gameDownload(int target); // version to reach
    ~gameDownload() override;
    static engine::Ref<engine::Scene> createScene(int target);
    static gameDownload* sharedDownloadScene(); // null once it is gone

    void dl_test(); // sends the next request, or the last one again

private:
    enum State {
        Waiting = 0,
        Downloading = 1,
        Unpacking = 3,
        Stopped = 4,
    };
    class Archive;

    void onHttpRequestCompleted(const engine::HttpResponse& response);
    void takePartCount(const std::string& body);
    void takePart(const std::string& body);
    void startUnpacking();
    void updateScene();
    void unpack();
    void versionDone();
    void packFailed(bool lacksRoom = false);
    void showError(bool lacksRoom = false);
    void showProgress(int done, int total);
    void showSteps();

    LoadingScreen m_screen;
    State m_state = Waiting;
    int m_version, m_target; // installed, wanted
    int m_ticks = 0;
    int m_stepsDone = 0, m_steps; // two a version: fetched, unpacked
    bool m_fetchesParts = false;  // else the number of parts comes next
    int m_part = 1, m_parts = 1;
    std::unique_ptr<Archive> m_archive;
};
