#include "game/challenges/bonus_receipt.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace KelboGame::Challenges {

namespace {

using Digest = std::array<std::uint8_t, 16>;

/// One block of 64 bytes into the digest's four words.
void Stir(std::array<std::uint32_t, 4>& words, const std::uint8_t* block)
{
    static constexpr int Turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    auto [a, b, c, d] = words;
    for (std::uint32_t i = 0; i < 64; i++) {
        const std::uint32_t round = i / 16;
        const std::uint32_t mixed = round == 0   ? (b & c) | (~b & d)
                                    : round == 1 ? (d & b) | (~d & c)
                                    : round == 2 ? b ^ c ^ d
                                                 : c ^ (b | ~d);
        const std::uint32_t at = 4 * ((round == 0 ? i : round == 1 ? 5 * i + 1 : round == 2 ? 3 * i + 5 : 7 * i) % 16);
        std::uint32_t word = 0;
        for (std::uint32_t k = 0; k < 4; k++) word |= std::uint32_t(block[at + k]) << (8 * k);
        const auto sine = std::uint32_t(std::fabs(std::sin(double(i + 1))) * 4294967296.);
        const std::uint32_t sum = a + mixed + sine + word;
        a = d, d = c, c = b, b += std::rotl(sum, Turns[round][i % 4]);
    }
    words[0] += a, words[1] += b, words[2] += c, words[3] += d;
}

Digest Md5(std::string text)
{
    const std::uint64_t bits = 8 * text.size();
    text += char(0x80);
    while (text.size() % 64 != 56) text += char(0);
    for (int i = 0; i < 8; i++) text += char(bits >> (8 * i));
    std::array<std::uint32_t, 4> words{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (std::size_t at = 0; at < text.size(); at += 64)
        Stir(words, reinterpret_cast<const std::uint8_t*>(text.data()) + at);
    Digest digest;
    for (std::size_t i = 0; i < 16; i++) digest[i] = std::uint8_t(words[i / 4] >> (8 * (i % 4)));
    return digest;
}

}

/// Written as ids are: the first three groups are numbers with their low byte first.
std::string BonusReceipt(std::string_view receipt)
{
    static constexpr std::size_t order[] = {3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15};
    const Digest digest = Md5("ad-bonus:" + std::string(receipt));
    std::string id;
    for (const std::size_t i : order) {
        id += "0123456789abcdef"[digest[i] >> 4];
        id += "0123456789abcdef"[digest[i] & 15];
    }
    return id;
}

}
