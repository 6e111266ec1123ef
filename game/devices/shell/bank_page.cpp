#include "engine/data/text.h"
#include "game/devices/shell/device_page.h"
#include "game/devices/shell/statement.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour Money{0.08f, 0.48f, 0.34f, 1}, Line{0.5f, 0.55f, 0.6f, 0.15f}, Grey{0.36f, 0.4f, 0.44f, 1};
constexpr Vec2 Right{1, 0.5f};
constexpr std::size_t NewestShown = 3;    // payments on the first tab

/// Shows the player's coins and where they went, and sends some to people he knows.
class BankPage final : public DevicePage {
    using DevicePage::DevicePage;
    enum Tab { Home, Transfer, Activity };

    void Draw(Ui::Box& on, float w, float h) override
    {
        const float c = w - 40;
        ui.Icon(on, "app-bank", 17, 17, 31, Legible(ui.Accent));
        ui.Text(on, "Kelbo Bank", {59, 12, w - 77, 42}, {27, {}, true});
        ui.Text(on, "Game wallet", {20, 60, c, 26}, {14, ui.Muted});
        if (!state.wallet) {
            ui.Text(on, "Bank is starting...", {20, 180, c, 40}, {18, ui.Muted});
            return;
        }
        Ui::Box& rows = ui.Scroll(on, "Bank content", {20, 103, c, h - 174});
        if (tab == Home) DrawHome(rows, c);
        if (tab == Transfer) DrawTransfer(rows, c);
        if (tab == Activity) Payments(rows, c, Town::CitySave::MostTransactions);
        Navigation(on, w, h);
    }

    void Navigation(Ui::Box& on, float w, float h)
    {
        ui.Panel(on, "Bank navigation", {0, h - 60, w, 60}, ui.Surface);
        const auto to = [this](Tab other, const char* name, const char* icon) {
            return DeviceShell::BottomTab{name, icon, tab == other, [this, other] { Turn(other); }};
        };
        shell.BottomTabs(
            on, h - 58, w,
            {to(Home, "Home", "home"), to(Transfer, "Transfer", "arrow-up-right"), to(Activity, "Activity", "clock")});
    }

    void Turn(Tab to)
    {
        tab = to;
        confirms = false;
        shell.Render();
    }

    void DrawHome(Ui::Box& rows, float c)
    {
        const auto coins = [this] { return Engine::Text::Grouped(state.wallet->data.coins); };
        Ui::Box& balance = ui.Row(rows, "Balance", c, 170);
        ui.Text(balance, "Available balance", {0, 0, c, 30}, {16, ui.Muted});
        shell.LiveText(balance, coins, {0, 37, c, 50}, {38, {}, true});
        ui.Text(balance, "COINS", {0, 91, c, 24}, {13, ui.Muted});
        ui.Button(balance, "Send coins", {0, 130, c, 38}, [this] { Turn(Transfer); });

        const auto earned = [this] { return Town::Coins(state.Creator.Available(state.wallet)) + " ready"; };
        Ui::Box& studio = ui.Row(rows, "Studio payouts", c, 125);
        ui.Text(studio, "Creator Studio", {0, 0, c, 34}, {21, {}, true});
        shell.LiveText(studio, earned, {0, 40, c, 30}, {17});
        ui.Button(
            studio, "Receive earnings", {0, 81, c, 37}, [this] { state.ClaimEarnings(); }, Money);
        Payments(rows, c, NewestShown);
    }

    void Payments(Ui::Box& rows, float c, std::size_t most)
    {
        const auto& payments = state.wallet->data.transactions;
        if (payments.empty()) {
            const bool all = most > NewestShown;
            Ui::Box& row = ui.Row(rows, "No transactions", c, all ? 100 : 48);
            ui.Text(row, "No transactions yet", {0, all ? 22.f : 0.f, c, 48}, {all ? 20.f : 16.f, ui.Muted});
        }
        for (std::size_t i = 0; i < std::min(most, payments.size()); i++) TransactionRow(rows, payments[i], c);
    }

    void TransactionRow(Ui::Box& rows, const Town::CityTransaction& payment, float w)
    {
        const bool in = payment.amount > 0;
        Ui::Box& row = ui.Row(rows, "Transaction " + payment.id, w, 93);
        ui.Icon(row, in ? "arrow-down-left" : "arrow-up-right", 0, 9, 24, in ? Legible(Money) : ui.Muted);
        ui.Text(row, payment.title, {34, 0, w - 34, 41}, {16, {}, true});
        ui.Text(row, Statement::Time(payment), {34, 43, 0.55f * w - 34, 26}, {12, ui.Muted});
        ui.Text(row, Statement::Amount(payment), {0.56f * w, 43, 0.44f * w, 28},
                {18, in ? Legible(Money) : ui.Ink, true, Right});
        ui.Panel(row, "Divider", {0, 90, w, 1}, Line);
    }

    void DrawTransfer(Ui::Box& rows, float c)
    {
        if (data.contacts.empty()) {
            Ui::Box& row = ui.Row(rows, "No recipient", c, 92);
            ui.Text(row, "Add a contact in Phone first", {0, 0, c, 92}, {18, ui.Muted});
            return;
        }
        recipient = std::min(recipient, data.contacts.size() - 1);
        const DeviceContact& to = data.contacts[recipient];
        Ui::Box& row = ui.Row(rows, "Transfer coins", c, confirms ? 337 : 272);
        ui.Text(row, confirms ? "Confirm transfer" : "Send game coins", {0, 0, c, 42}, {24, {}, true});
        ui.Text(row, "To", {0, 52, c, 28}, {14, ui.Muted});
        ui.Text(row, to.name, {0, 88, c - 47, 33}, {21, {}, true, {0, 0.5f}, 16}).wraps = false;
        if (confirms) Confirmation(row, c, to);
        else Form(row, c);
    }

    void Form(Ui::Box& row, float c)
    {
        const auto next = [this] {
            recipient = (recipient + 1) % data.contacts.size();
            shell.Render();
        };
        ui.Symbol(row, "Next contact", "chevron-right", {c - 42, 84, 40, 40}, next, ui.Ink);
        auto& field = shell.Input(row, "Amount in coins", amount, {1, 140, c - 2, 46},    // the list would cut its rim
                                  [this](const std::string& typed) { amount = typed; });
        field.wholeNumber = true;
        field.limit = 9;
        ui.Button(row, "Continue", {0, 209, c, 42}, [this] {
            if (const char* refusal = Statement::Refusal(amount, state.wallet->data.coins))
                return state.Notify(refusal);
            confirms = true;
            shell.Render();
        });
    }

    void Confirmation(Ui::Box& row, float c, const DeviceContact& to)
    {
        ui.Text(row, amount + (amount == "1" ? " coin" : " coins"), {0, 139, c, 44}, {28, {}, true});
        ui.Text(row, "Recipient: " + to.number, {0, 193, c, 28}, {15, ui.Muted});
        ui.Button(row, "Confirm send", {0, 245, c, 40}, [this, name = to.name] { Send(name); });
        ui.Button(
            row, "Cancel", {0, 295, c, 35}, [this] { Turn(Transfer); }, Grey);
    }

    void Send(const std::string& to)
    {
        confirms = false;
        state.TransferCoins(to, Statement::Coins(std::exchange(amount, "")));
        shell.Render();    // when it was refused too
    }

    Tab tab = Home;
    std::size_t recipient = 0;    // among the contacts
    std::string amount;           // as typed
    bool confirms = false;        // he is asked once more
};

const DevicePage::Of<BankPage> page("Bank");

}

}
