#pragma once

#include "engine/node.h"

#include <string>

// The town.
class gameScene : public engine::Layer
{
public:
    gameScene();
    ~gameScene() override;
    static gameScene* sharedGameScene(); // null while no town is open

    void game_loding_init(); // the loading screen
    void setIndicator(int veil);
    void removeIndicator();
    bool isVisit() const; // a friend's town is shown
    void checkAreaBuild();

    // Objects
    void removeBuildObjects(); // puts moved objects back
    void setAllRoadGraphics();
    void checkbuild_docking_clear();
    bool build_Combine_check(int object_id, int width, int& x, int& y);
    void check_build_cancel();
    void build_view_adjust(int gx, int gy);
    int setEffectSingle(int type, int gx, int gy, int dx, int dy, int size);

    // A purchase that the store has completed, and what became of the one under way.
    void setCristalKakin(const std::string& signedData, const std::string& signature, int chargeLogId);
    static void setResult(bool done);
    static void setReceipt(bool there);
    static void setSignature(bool there);
};
