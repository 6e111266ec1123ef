#include "engine/data/files.h"
#include "engine/render/gpu_picture.h"
#include "engine/render/model_file.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>

using namespace Engine;
using Render::GpuPicture, Render::ModelFile;

// Packs the pictures of all models and of the house's light for phones. They lie in build/pictures, as a phone's package
// brings them along; a phone without them would do this at its first start.
int main()
{
    std::vector<Job<bool>> all;
    std::set<std::string> known;
    const auto keep = [&](const std::string& path, const std::string& file, GpuPicture::Use use) {
        if (!known.insert(path).second || (use == GpuPicture::Use::Colours && !GpuPicture::IsWorthPacking(file)))
            return;
        all.push_back(Background([file, use] { return GpuPicture::Keep(file, use), true; }));
    };
    try {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Assets::folder + "/models")) {
            const std::filesystem::path& path = entry.path();
            const std::string name = std::filesystem::relative(path, Assets::folder).replace_extension().string();
            if (path.extension() == ".png" && path.parent_path().filename() == "light")
                keep(path, Files::Read(path).value(), GpuPicture::Use::Light);
            if (path.extension() != ".glb") continue;
            const Asset<ModelFile> model = Shelf<ModelFile>::Read(name);
            for (const ModelFile::Material& material : model->materials) {
                if (material.colourImage < 0) continue;
                const ModelFile::Image& image = model->images[std::size_t(material.colourImage)];
                keep(image.name, image.Read(), GpuPicture::Use::Colours);
            }
        }
        for (const char* photo : {"town/map"})
            all.push_back(Background([photo] { return GpuPicture::Pack(*ReadPhoto(photo, true)), true; }));
        for (const Job<bool>& one : all) one.Wait();
    } catch (const std::exception& e) {
        return std::fprintf(stderr, "%s\n", e.what()), 1;
    }
    std::printf("%zu pictures are packed for phones\n", all.size());
}
