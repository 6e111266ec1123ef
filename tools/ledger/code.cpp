/*
 * Dials vehicle codes against a local server script and prints what the phone says. Code starts
 * the server, hands its address to a Pocket and redeems every code three times: twice with a local
 * network and once with none.
 */
#include "engine/net/network.h"
#include "tools/ledger/command.h"
#include "tools/ledger/pocket.h"

#include <csignal>
#include <sys/prctl.h>
#include <sys/wait.h>

namespace {

using Engine::Net::Network::Reachability;

/// The script beside this source. It tells its address and ends with us.
class CodeServer {
public:
    CodeServer()
    {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe to the server");
        script = fork();
        if (script == 0) {
            // Ends the script even if this process dies without running the destructor.
            prctl(PR_SET_PDEATHSIG, SIGTERM);
            dup2(ends[1], STDOUT_FILENO);
            execlp("python3", "python3", LEDGER "/code_server.py", nullptr);
            _exit(1);
        }
        // The parent must let go of the writing end; otherwise the read below would wait forever
        // for a script that ended without a line.
        close(ends[1]);
        for (char letter; read(ends[0], &letter, 1) == 1 && letter != '\n';) address += letter;
        close(ends[0]);
        if (address.empty()) throw std::runtime_error("the server didn't start; it needs python3");
    }
    ~CodeServer()
    {
        kill(script, SIGTERM);
        waitpid(script, nullptr, 0);
    }
    // A copy's destructor would signal and await the same process again.
    CodeServer(const CodeServer&) = delete;

    std::string address;

private:
    pid_t script;
};

void Redeem(Pocket& pocket, const std::string& code, Reachability reach)
{
    Engine::Net::Network::pretended = reach;
    pocket.Say("dials " + code + (reach == Reachability::None ? ", without a network" : ""));
    pocket.heard.clear();
    pocket.phone.Dial(code);
    // The pause gives the server real time to answer between steps.
    for (; pocket.phone.CheckingCode(); usleep(1000)) pocket.Step(0.001);
    pocket.Listen();
}

int Code(const Command::Arguments& words)
{
    // Made before pocket, so it is destroyed after it.
    const CodeServer server;
    Pocket pocket(server.address);
    const std::vector<std::string> story{"10000001", "20000002", "30000003", "40000004",
                                         "50000005", "60000006", "99999999", "71537153"};
    for (const std::string& code : words.empty() ? story : words) {
        for (int i = 0; i < 2; i++) Redeem(pocket, code, Reachability::Local);
        Redeem(pocket, code, Reachability::None);
    }
    return 0;
}

const Command code("code", "[CODE...]  dials vehicle codes twice, then without a network", Code);

}
