// The failures that tests have planned for future requests, and the recorded requests.
#pragma once

#include <mutex>
#include <vector>

#include "simulator/control.h"

namespace simulator {

class Plans {
public:
    static Plans& get();

    void failRequest(u32 id, i32 status, u32 nth);
    i32 takePlannedError(u32 id); // counts a request, and returns its planned error, or 0

    void startTrace();
    bool isTracing() const;
    void trace(TracedRequest request);
    std::vector<TracedRequest> takeTrace();

    void forget();

private:
    struct Failure {
        u32 id;
        i32 status;
        u32 requests; // the number of requests until the failure
    };
    mutable std::mutex lock_;
    std::vector<Failure> failures_;
    bool tracing_ = false;
    std::vector<TracedRequest> trace_;
};

} // namespace simulator
