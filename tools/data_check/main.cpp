#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/data/record.h"
#include "game/base/mobile_preferences.h"
#include "game/devices/device_save.h"
#include "game/devices/vehicle_code_server.h"
#include "game/family/household/family_save.h"
#include "game/town/city_save.h"

#include <cstdio>
#include <filesystem>

using namespace Engine;

/// Reads a save as the game does: tells what each part of it weighs and what is missing, and whether the game would
/// write the very same text again.
namespace {

constexpr const char* kinds[] = {"null", "truth", "number", "text", "list", "record"};    // as Json::Kind

template<class Save> int Check(const std::string& text)
{
    const JsonText json(text, "save");
    for (const Json& member : json.Root()) {
        const auto entries = std::distance(member.begin(), member.end());
        const bool has = member.kind == Json::Kind::List || member.kind == Json::Kind::Object;
        std::printf("%-28.*s %-8s", int(member.name.size()), member.name.data(), kinds[int(member.kind)]);
        if (has) std::printf("%5d entries", int(entries));
        std::printf("\n");
    }
    Save save;
    std::vector<std::string> gaps;
    Read(text, save, &gaps);
    for (const std::string& gap : gaps) std::printf("missing: %s\n", gap.c_str());
    const bool indented = text.find('\n') != text.npos;
    const std::string again = Write(save, indented ? JsonWriter::Style::Indented : JsonWriter::Style::Compact);
    const bool same = again == text;
    std::printf("%zu bytes, %s\n", text.size(), same ? "written again: the same" : "written again: DIFFERENT");
    if (!same) {
        const auto at =
            std::size_t(std::mismatch(text.begin(), text.end(), again.begin(), again.end()).first - text.begin());
        const std::size_t from = at > 40 ? at - 40 : 0;
        std::printf("  read:    …%s\n  written: …%s\n", text.substr(from, 80).c_str(),
                    again.substr(std::min(from, again.size()), 80).c_str());
    }
    return same ? 0 : 1;
}

/// Preferences have a line before it.
std::string TextOf(const std::string& file)
{
    const auto whole = Files::Read(file);
    if (!whole) throw BadData("There is no " + file);
    const auto text = file.ends_with(".entry") ? Preferences::TextIn(*whole) : whole;
    if (!text) throw BadData(file + " is damaged: the sum in its first line is that of another text");
    return *text;
}

constexpr struct {
    const char* name;    // of its file; those of backups and damaged ones go on
    int (*check)(const std::string& text);
} saves[] = {
    {"family-life-v1.json", Check<KelboGame::Family::FamilySave>},
    {"library.json", Check<KelboGame::Devices::DeviceSave>},
    {"KelboGame%2eCityEconomy%2ev1", Check<KelboGame::Town::CitySave>},
    {"KelboGame%2eMobileSettings%2ev1", Check<KelboGame::MobilePreferences::Values>},
    {"kelbo%2evehicleCodes%2ev1", Check<KelboGame::Devices::VehicleCodeServer::CacheData>},
};

}

int main(int count, char** words)
{
    const std::string file = count == 2 ? words[1] : "";
    for (const auto& [name, check] : saves) {
        if (std::filesystem::path(file).filename().string().find(name) == file.npos) continue;
        try {
            return check(TextOf(file));
        } catch (const std::exception& e) {
            std::fprintf(stderr, "%s\n", e.what());
            return 1;
        }
    }
    std::fprintf(stderr, "data-check FILE reads one of these saves:\n");
    for (const auto& save : saves) std::fprintf(stderr, "  %s\n", save.name);
    return 2;
}
