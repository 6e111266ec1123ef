#include "engine/data/files.h"
#include "engine/render/gpu_picture.h"
#include "engine/render/model_file.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>

using namespace Engine;
using Render::GpuPicture, Render::ModelFile;

// Packs the pictures of all models and of the house's light for phones: phone-pictures [PACKAGE]. They lie in
// build/pictures for whoever imitates a phone; a phone without them would do this at its first start. In the folder of a
// package they take the place of the files that they are made of.
int main(int count, char** words)
{
    const std::string package = count > 1 ? words[1] : "";
    if (!package.empty()) Assets::made = package + "/build";    // what has no file of its own is kept there
    std::vector<Job<bool>> all;
    std::set<std::string> known;
    const auto keep = [&](const std::string& path, const std::string& file, GpuPicture::Use use) {
        if (!known.insert(path).second || (use == GpuPicture::Use::Colours && !GpuPicture::IsWorthPacking(file)))
            return;
        const std::string place = package + "/content/" + path;
        const bool replaces = !package.empty() && std::filesystem::exists(place);
        all.push_back(Background([file, use, place, replaces] {
            if (replaces) Files::Replace(place, GpuPicture::Packed(file, use));
            else GpuPicture::Keep(file, use);
            return true;
        }));
    };
    try {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Assets::folder + "/models")) {
            const std::filesystem::path& path = entry.path();
            const std::string file = std::filesystem::relative(path, Assets::folder);
            if (path.extension() == ".png" && path.parent_path().filename() == "light")
                keep(file, Files::Read(path).value(), GpuPicture::Use::Light);
            if (path.extension() != ".glb") continue;
            const Asset<ModelFile> model = Shelf<ModelFile>::Read(file.substr(0, file.rfind('.')));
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
