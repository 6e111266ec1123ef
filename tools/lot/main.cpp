#include "engine/render/picture_file.h"
#include "tools/lot/outing.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <map>
#include <sstream>

namespace {

constexpr const char* Help =
    R"(Pictures of the game whose place, hour and view are drawn by lot: what players see, wherever they look.
    lot FOLDER [SEED [COUNT or NUMBERS [GRAPHICS [HOUR]]]]
    SEED      another lot: 1
    COUNT     of pictures: 200
    NUMBERS   only these, such as "17," or "17,31": to see what has become of them; who walks or drives by may be elsewhere
    GRAPHICS  all with these: 0 low, 1 balanced, 2 high
    HOUR      all at that hour, such as 22.5
Each picture goes into the folder with its number, and all of them, in their order, on sheets of 20.
)";
constexpr int Smaller = 3;

}

int main(int count, char** words)
{
    if (count < 2 || words[1][0] == '-') return std::fputs(Help, stderr), 2;
    const std::string folder = words[1], wanted = count > 3 ? words[3] : "200";
    const auto seed = std::uint64_t(count > 2 ? std::atoll(words[2]) : 1);
    std::vector<Ticket> tickets;
    const bool listed = wanted.find(',') != wanted.npos;
    for (int i = 1; !listed && i <= std::atoi(wanted.c_str()); i++) tickets.emplace_back(seed, i);
    std::istringstream numbers(wanted);
    for (std::string number; listed && std::getline(numbers, number, ',');)
        tickets.emplace_back(seed, std::atoi(number.c_str()));
    for (Ticket& ticket : tickets) {
        if (count > 4) ticket.graphics = std::clamp(std::atoi(words[4]), 0, 2);
        if (count > 5) ticket.hour = float(std::atof(words[5]));
    }
    std::ranges::sort(tickets, {}, &Ticket::hour);    // the family lives through one day
    try {
        Outing outing;
        std::map<int, Shot> shots;
        for (const Ticket& ticket : tickets) {
            const Shot shot = outing.Take(ticket);
            const std::string name = std::to_string(1000 + ticket.number).substr(1);
            std::printf("%s  %s\n", name.c_str(), outing.Said().c_str());
            std::fflush(stdout);
            Engine::Render::SavePicture(folder + "/" + name + ".jpg", shot.width, shot.height, shot.pixels);
            shots[ticket.number] = shot.Smaller(Smaller);
        }
        Sheets sheets(folder, "sheet", {4, 5});
        for (const auto& [number, shot] : shots) sheets.Add({shot});
        sheets.Finish();
    } catch (const std::exception& e) {
        return std::fprintf(stderr, "%s\n", e.what()), 1;
    }
}
