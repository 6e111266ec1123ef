#include "engine/data/dates.h"
#include "engine/data/text.h"
#include "engine/net/network.h"
#include "game/devices/device_state.h"

/// Calls, which nobody answers, the codes that bring vehicles, and the help that fetches them.
namespace KelboGame::Devices {

using Outcome = VehicleCodeServer::Outcome;

namespace {

constexpr double Connects = 2, LongestCall = 122;    // seconds
constexpr const char *NoDelivery = "Vehicle delivery is unavailable here.", *Checking = "Checking code...",
                     *Expired = "Code expired. Get the latest code from Codewren.",
                     *NoRecovery = "Recovery unavailable";

}

void DeviceState::Dial(const std::string& number)
{
    const std::string trimmed(Engine::Text::Trimmed(number));
    if (trimmed.empty()) return;
    if (Town::VehicleDelivery::IsVehicleCode(trimmed))
        return delivery ? Deliver(delivery->TrySpawnCodeVehicle(trimmed)) : Notify(NoDelivery);
    const auto& contacts = library.data.contacts;
    const auto contact = std::ranges::find(contacts, number, &DeviceContact::number);
    if (contact != contacts.end() && !contact->name.empty()) Call(contact->name);
    else if (contact == contacts.end() && VehicleCodeServer::LooksLikeCode(trimmed)) DialVehicleCode(trimmed);
    else Call(number);
}

void DeviceState::Call(const std::string& name)
{
    if (library.data.airplane) return Notify("Turn off flight mode to call.");
    EndCall();
    callName = name;
    callStarted = clock.Unscaled();
    microphoneMuted = false;
    OpenApp("Call", true);
}

double DeviceState::Connected() const { return clock.Unscaled() - callStarted - Connects; }
const char* DeviceState::CallStatus() const { return Connected() < 0 ? "Calling..." : "Connected"; }
int DeviceState::CallSeconds() const { return int(std::max(Connected(), 0.)); }

void DeviceState::StepCall()
{
    if (!Calling()) return;
    const double now = clock.Unscaled();
    if (CallSeconds() == 0 && now >= nextRing) {
        Ring();
        nextRing = now + 1;
    }
    if (now - callStarted > LongestCall) EndCall();
}

void DeviceState::EndCall()
{
    if (!Calling()) return;
    auto& calls = library.data.calls;
    const std::string time = Engine::Dates::Show(Engine::Dates::Local(), "dd MMM HH:mm");
    calls.insert(calls.begin(),
                 {std::exchange(callName, ""), time, CallSeconds() ? "Outgoing" : "Cancelled", CallSeconds()});
    if (calls.size() > DeviceSave::MostCalls) calls.resize(DeviceSave::MostCalls);
    library.Save();
    if (currentApp == "Call") OpenApp("Contacts", false);
}

void DeviceState::SaveContact(const std::string& name, const std::string& number)
{
    auto& contacts = library.data.contacts;
    if (Engine::Text::Blank(name) || Engine::Text::Blank(number)) return Notify("Enter a name and number.");
    if (contacts.size() >= DeviceSave::MostContacts) return Notify("Contact limit reached.");
    contacts.push_back({std::string(Engine::Text::Trimmed(name)), number});
    SaveSettings();
    OpenApp("Contacts", true);
}

void DeviceState::Deliver(const Town::VehicleDelivery::Answer& answer)
{
    if (answer.delivered && !Writes()) ClosePhone();    // the server may have taken its time
    Notify(answer.message);
}

void DeviceState::DialVehicleCode(const std::string& code)
{
    if (!delivery) return Notify(NoDelivery);
    if (CheckingCode()) return Notify(Checking);
    const bool airplane = library.data.airplane;
    if (!airplane && Engine::Net::Network::Reach() != Engine::Net::Network::Reachability::None) {
        Notify(Checking);
        if (codes.Available()) check = {code, codes.Ask(code)};
        else CodeChecked(code, {Outcome::Unavailable});
    } else if (const std::string* id = codes.TryCached(code)) Deliver(delivery->TrySpawnCodeVehicleById(*id));
    else if (codes.WasExpired(code)) Notify(Expired);
    else
        Notify(airplane ? "Turn off flight mode to use vehicle codes."
                        : "Connect to the internet to use vehicle codes.");
}

void DeviceState::StepCode()
{
    if (!check || !check->request.Done()) return;
    const CodeCheck finished = *std::exchange(check, std::nullopt);
    CodeChecked(finished.code, codes.Parse(finished.request, finished.code));
}

void DeviceState::CodeChecked(const std::string& code, const VehicleCodeServer::Result& result)
{
    const std::string* cached = result.outcome == Outcome::Offline ? codes.TryCached(code) : nullptr;
    if (result.outcome == Outcome::Ok || cached)
        return delivery ? Deliver(delivery->TrySpawnCodeVehicleById(cached ? *cached : result.id)) : Notify(NoDelivery);
    switch (result.outcome) {
    case Outcome::Invalid: return Notify("Wrong or expired code. Get the latest code from Codewren.");
    case Outcome::RateLimited: return Notify("Too many wrong codes. Try again in a few minutes.");
    case Outcome::UpdateRequired: return Notify("Update Kelbo Ji to get this vehicle.");
    case Outcome::Expired: return Notify(Expired);
    case Outcome::Offline:
        return Notify(codes.WasExpired(code) ? Expired
                                             : "Couldn't reach the code server. Check your internet and try again.");
    default: return Notify("Vehicle codes are unavailable right now. Try again later.");
    }
}

std::string DeviceState::RoadsideVehicleName() const { return roadside ? roadside->RoadsideVehicleName() : NoRecovery; }
void DeviceState::RequestRoadside(bool toGarage)
{
    Notify(roadside ? roadside->TryRequestRecovery(toGarage) : NoRecovery);
}
void DeviceState::RequestFuelTow() { Notify(roadside ? roadside->TryRequestFuelRecovery() : NoRecovery); }
void DeviceState::WatchGarageTow()
{
    if (roadside) roadside->WatchGarageTow();
}

}
