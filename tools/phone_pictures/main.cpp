#include "engine/data/files.h"
#include "engine/render/gpu_picture.h"
#include "engine/render/model_file.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>

using namespace Engine;
using Render::GpuPicture, Render::ModelFile;

namespace {

struct Packable {
    std::string file;    // its bytes
    GpuPicture::Use use;
};

/// Of all models and of the house's light, by their paths.
std::map<std::string, Packable> Pictures()
{
    std::map<std::string, Packable> all;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Assets::folder + "/models")) {
        const std::filesystem::path& path = entry.path();
        const std::string name = std::filesystem::relative(path, Assets::folder);
        if (path.extension() == ".png" && path.parent_path().filename() == "light")
            all[name] = {Files::Read(path).value(), GpuPicture::Use::Light};
        if (path.extension() != ".glb") continue;
        const Asset<ModelFile> model = Shelf<ModelFile>::Read(name.substr(0, name.rfind('.')));
        for (const ModelFile::Material& material : model->materials) {
            if (material.colourImage < 0) continue;
            const ModelFile::Image& image = model->images[std::size_t(material.colourImage)];
            if (all.contains(image.name)) continue;
            std::string file = image.Read();
            if (GpuPicture::IsWorthPacking(file)) all[image.name] = {std::move(file), GpuPicture::Use::Colours};
        }
    }
    return all;
}

template<class Do> void AtOnce(const std::map<std::string, Packable>& pictures, Do pack)
{
    std::vector<Job<bool>> jobs;
    for (const auto& [path, picture] : pictures) jobs.push_back(Background([&] { return pack(path, picture), true; }));
    for (const Job<bool>& job : jobs) job.Wait();
}

void Keep(const std::map<std::string, Packable>& pictures)
{
    AtOnce(pictures, [](const std::string&, const Packable& picture) { GpuPicture::Keep(picture.file, picture.use); });
    GpuPicture::Pack(*ReadPhoto("town/map", true));
}

}

// Packs pictures for phones: phone-pictures [PACKAGE]. They lie in build/pictures for whoever imitates a phone; one without
// them would do this at its first start. In a package they take the place of the files that they are made of.
int main(int count, char** words)
{
    try {
        std::map<std::string, Packable> pictures = Pictures();
        Keep(pictures);
        std::printf("%zu pictures are packed for phones\n", pictures.size() + 1);
        if (count < 2) return 0;

        const std::string package = words[1];
        const auto placeOf = [&](const std::string& path) { return package + "/" + Assets::folder + "/" + path; };
        AtOnce(pictures, [&](const std::string& path, const Packable& picture) {
            if (!std::filesystem::exists(placeOf(path))) return;
            Files::Replace(placeOf(path), GpuPicture::Packed(picture.file, picture.use));
        });
        std::erase_if(pictures, [&](const auto& one) { return std::filesystem::exists(placeOf(one.first)); });
        Assets::made = package + "/build";
        Keep(pictures);
    } catch (const std::exception& e) {
        return std::fprintf(stderr, "%s\n", e.what()), 1;
    }
}
