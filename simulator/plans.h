// What tests planned for coming requests, and the requests that they want to see.
#pragma once

#include <mutex>
#include <vector>

#include "simulator/control.h"

namespace simulator {

class Plans {
public:
    static Plans& get();

    void failRequest(u32 id, i32 status, u32 nth);
    i32 countRequest(u32 id); // the status that it fails with, or 0

    void startTrace();
    bool isTracing() const;
    void trace(TracedRequest request);
    std::vector<TracedRequest> takeTrace();

    void forget();

private:
    struct Failure {
        u32 id;
        i32 status;
        u32 requests; // until it comes
    };
    mutable std::mutex lock_;
    std::vector<Failure> failures_;
    bool tracing_ = false;
    std::vector<TracedRequest> trace_;
};

} // namespace simulator
