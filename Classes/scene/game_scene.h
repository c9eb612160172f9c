#pragma once

#include "engine/node.h"

#include <string>

// The town.
class gameScene : public engine::Layer
{
public:
    static gameScene* sharedGameScene(); // null while no town is open

    void setIndicator(int veil);

    // A purchase that the store has completed, and what became of the one under way.
    void setCristalKakin(const std::string& signedData, const std::string& signature, int chargeLogId);
    static void setResult(bool done);
    static void setReceipt(bool there);
    static void setSignature(bool there);
};
