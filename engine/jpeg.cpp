#include "engine/jpeg.h"

#include <algorithm>
#include <csetjmp>
#include <cstdio> // jpeglib.h needs it
#include <utility>

#include <jpeglib.h>

namespace engine {
namespace {

struct Faults : jpeg_error_mgr
{
    std::jmp_buf wayOut;
};

void leave(j_common_ptr reader)
{
    std::longjmp(static_cast<Faults*>(reader->err)->wayOut, 1);
}

// A fault leaves it by a jump, so nothing in here may have a destructor.
bool read(jpeg_decompress_struct& reader, Faults& faults, const std::string& file, unsigned shorterSide,
          SDL_Surface*& surface)
{
    constexpr unsigned kMostReduced = 8;
    if (setjmp(faults.wayOut) != 0) {
        return false;
    }
    jpeg_create_decompress(&reader);
    jpeg_mem_src(&reader, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&reader, TRUE);
    const unsigned side = std::min(reader.image_width, reader.image_height);
    reader.scale_num = 1;
    reader.scale_denom = 1;
    while (reader.scale_denom < kMostReduced && side / (2 * reader.scale_denom) >= shorterSide) {
        reader.scale_denom *= 2;
    }
    reader.out_color_space = JCS_RGB;
    jpeg_start_decompress(&reader);
    surface = SDL_CreateRGBSurfaceWithFormat(0, int(reader.output_width), int(reader.output_height), 24,
                                             SDL_PIXELFORMAT_RGB24);
    while (surface && reader.output_scanline < reader.output_height) {
        JSAMPROW row =
            static_cast<JSAMPROW>(surface->pixels) + size_t(reader.output_scanline) * size_t(surface->pitch);
        jpeg_read_scanlines(&reader, &row, 1);
    }
    return surface != nullptr;
}

} // namespace

Surface readJpeg(const std::string& file, int shorterSide)
{
    jpeg_decompress_struct reader{};
    Faults faults{};
    reader.err = jpeg_std_error(&faults);
    faults.error_exit = leave;
    faults.output_message = [](j_common_ptr) {}; // who asked tells the player
    SDL_Surface* surface = nullptr;
    const bool whole = read(reader, faults, file, unsigned(shorterSide), surface);
    jpeg_destroy_decompress(&reader);
    Surface picture(surface);
    return whole ? std::move(picture) : nullptr;
}

} // namespace engine
