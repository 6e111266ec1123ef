#pragma once

#include "engine/render/gpu.h"

#include <atomic>

namespace Engine::Render {

/// Memory that the driver reads while the game goes on. It comes back and serves again, so what is sent in every picture
/// is allocated only once.
class Loans {
public:
    explicit Loans(Gpu& gpu) : gpu(gpu) {}
    ~Loans()
    {
        const auto out = [](const auto& loan) { return loan->out.load(); };
        while (std::any_of(all.begin(), all.end(), out)) gpu.engine.flushAndWait();
    }

    struct Loan {
        explicit Loan(std::size_t size) : size(size), bytes(std::make_unique_for_overwrite<std::byte[]>(size)) {}
        const std::size_t size;
        const std::unique_ptr<std::byte[]> bytes;    // not emptied: what nobody writes takes neither time nor memory
        std::atomic<bool> out = false;
        template<class T> std::span<T> As() { return {reinterpret_cast<T*>(bytes.get()), size / sizeof(T)}; }
    };
    Loan& Find(std::size_t bytes)
    {
        for (const auto& loan : all)
            if (!loan->out && loan->size >= bytes && loan->size <= bytes * 4) return *loan;
        return *all.emplace_back(std::make_unique<Loan>(bytes));
    }
    F::backend::BufferDescriptor Send(Loan& loan, std::size_t bytes)
    {
        loan.out = true;
        return {loan.bytes.get(), bytes, [](void*, std::size_t, void* back) { static_cast<Loan*>(back)->out = false; },
                &loan};
    }

private:
    Gpu& gpu;
    std::vector<std::unique_ptr<Loan>> all;
};

}
