#include "engine/data/files.h"
#include "engine/data/record.h"
#include "game/devices/device_save.h"
#include "game/family/household/family_save.h"
#include "game/town/city_save.h"

#include <cstdio>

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

constexpr struct {
    const char* ends;
    int (*check)(const std::string& text);
} saves[] = {
    {"family-life-v1.json", Check<KelboGame::Family::FamilySave>},
    {"library.json", Check<KelboGame::Devices::DeviceSave>},
    {"CityEconomy%2ev1.entry", Check<KelboGame::Town::CitySave>},
};

}

int main(int count, char** words)
{
    const std::string file = count == 2 ? words[1] : "";
    for (const auto& [ends, check] : saves) {
        std::string name = file.ends_with(".bak") ? file.substr(0, file.size() - 4) : file;
        if (!name.ends_with(ends)) continue;
        try {
            std::string text = Files::Read(file).value_or("");
            if (text.starts_with("text\n")) text.erase(0, 5);    // how preferences mark their kind
            return check(text);
        } catch (const std::exception& e) {
            std::fprintf(stderr, "%s\n", e.what());
            return 1;
        }
    }
    std::fprintf(stderr, "data-check FILE reads one of these saves:\n");
    for (const auto& save : saves) std::fprintf(stderr, "  …%s\n", save.ends);
    return 2;
}
