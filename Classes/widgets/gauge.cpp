/*
 * Builds a gauge in one go: a frame scaled to the wanted size, with a bar and a caption as its
 * children. The value is read only during creation, so a new value needs a new gauge.
 */
#include "widgets/gauge.h"

#include "engine/text.h"
#include "records/text.h"

namespace {
constexpr const char* kFrame = "res/award/award_gauge.png";
constexpr const char* kBar = "res/award/award_gauge02.png";
constexpr float kCaptionSize = 16;
constexpr float kCaptionDrop = 7;
constexpr engine::Color kCaptionOutline{0, 48, 70, 255};
} // namespace

engine::Ref<BarProgressSprite> BarProgressSprite::createBar(engine::Size size, float value, float maximum,
                                                            const std::string& frameImage,
                                                            const std::string& barImage)
{
    auto gauge = engine::make<BarProgressSprite>();
    return gauge->initWithBar(size, value, maximum, frameImage, barImage) ? gauge : nullptr;
}

bool BarProgressSprite::initWithBar(engine::Size wanted, float value, float maximum,
                                    const std::string& frameImage, const std::string& barImage)
{
    if (!setTexture(frameImage.empty() ? kFrame : frameImage)) {
        return false;
    }
    const engine::Size frame = size();
    // A frame without a size would mean a division by zero, so it keeps its scale.
    if (frame.width > 0 && frame.height > 0) {
        setScale(wanted.width / frame.width, wanted.height / frame.height);
    }

    auto bar = engine::make<engine::LoadingBar>();
    bar->setTexture(barImage.empty() ? kBar : barImage);
    bar->setAnchor(0.5f, 0.5f);
    bar->setSize(wanted);
    bar->setPosition(wanted.width * 0.5f, wanted.height * 0.5f);
    // 30 of 120 gives 25, and 150 of 120 gives 100. The order also covers a maximum of 0: the
    // division is never reached with it.
    bar->setPercent(value <= 0 ? 0 : value > maximum ? 100 : value / maximum * 100);
    add(bar);

    // The casts cut off fractions, and the value isn't limited here: 150 of 120 fills the bar but
    // is still written as 150.
    const std::string caption = formatNumber(static_cast<std::int64_t>(value)) + " / " +
                                formatNumber(static_cast<std::int64_t>(maximum));
    auto label = engine::make<engine::Text>(caption, kCaptionSize, engine::kGameFont);
    label->setAnchor(0.5f, 0.5f);
    label->setTextColor(engine::kWhite);
    label->setOutline(kCaptionOutline, 1);
    label->setPosition(frame.width * 0.5f, frame.height * 0.5f - kCaptionDrop);
    add(label);
    return true;
}
