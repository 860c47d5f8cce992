// Uses XCB, because it reports errors to the caller. Xlib reports them to a handler for the whole process, which ends
// the process by default.
#include "platform/canvas.h"

#include <dlfcn.h>
#include <pthread.h>
#include <signal.h>
#include <xcb/xcb.h>

#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <new>
#include <vector>

namespace {

class Xcb {
    template <class Function>
    Function* find(const char* name)
    {
        void* const address = library_ ? dlsym(library_, name) : nullptr;
        isComplete = isComplete && address;
        return reinterpret_cast<Function*>(address);
    }
    void* const library_ = dlopen("libxcb.so.1", RTLD_NOW | RTLD_LOCAL); // never unloaded

public:
    bool isComplete = true;

#define XCB_FUNCTION(name) decltype(xcb_##name)* const name = find<decltype(xcb_##name)>("xcb_" #name)
    XCB_FUNCTION(connect);
    XCB_FUNCTION(connection_has_error);
    XCB_FUNCTION(disconnect);
    XCB_FUNCTION(get_setup);
    XCB_FUNCTION(generate_id);
    XCB_FUNCTION(get_geometry);
    XCB_FUNCTION(get_geometry_reply);
    XCB_FUNCTION(get_window_attributes);
    XCB_FUNCTION(get_window_attributes_reply);
    XCB_FUNCTION(create_gc);
    XCB_FUNCTION(put_image_checked);
    XCB_FUNCTION(request_check);
#undef XCB_FUNCTION
};

const Xcb& xcb()
{
    static const Xcb functions;
    return functions;
}

// Returns a pointer that frees a reply or an error from the X server.
template <class T>
auto owned(T* answer)
{
    return std::unique_ptr<T, decltype(&std::free)>(answer, std::free);
}

void convertRow(u32* to, const u8* from, u32 width, u32 bytesPerPixel)
{
    constexpr u32 opaque = 0xFF000000;
    if (bytesPerPixel == 1)
        std::transform(from, from + width, to, [](u8 grey) { return opaque | grey * 0x010101; });
    else
        for (u32 x = 0; x < width; ++x, from += bytesPerPixel) to[x] = opaque | from[2] << 16 | from[1] << 8 | from[0];
}

// Only one thread may connect at a time, because libxcb uses a shared buffer to look for the authority file.
std::mutex connectMutex;

// After a fork, the child process gets a new mutex. The old one may be locked by a thread that doesn't exist in the
// child.
[[maybe_unused]] const int forkHandler = pthread_atfork(nullptr, nullptr, [] { new (&connectMutex) std::mutex; });

xcb_connection_t* connectToServer()
{
    const std::lock_guard lock(connectMutex);
    return xcb().connect(nullptr, nullptr);
}

} // namespace

// Blocks SIGPIPE in the calling thread. The thread gets this signal when it writes to a server that has just ended, and
// the signal would end the process.
class BrokenPipeGuard {
public:
    BrokenPipeGuard()
    {
        sigemptyset(&pipe_);
        sigaddset(&pipe_, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &pipe_, &before_);
    }
    ~BrokenPipeGuard()
    {
        if (sigismember(&before_, SIGPIPE)) return;
        // If the signal has been sent meanwhile, remove it. Otherwise it would arrive when it is unblocked.
        const timespec atOnce{};
        sigtimedwait(&pipe_, nullptr, &atOnce);
        pthread_sigmask(SIG_UNBLOCK, &pipe_, nullptr);
    }
    BrokenPipeGuard(const BrokenPipeGuard&) = delete;

private:
    sigset_t pipe_, before_;
};

// A connection to the X server. When it is closed, the server frees everything that was created through it.
struct Canvas::Connection {
    const BrokenPipeGuard guard;
    // Never nullptr. If connecting has failed, requests have no effect, but the connection must be closed too.
    xcb_connection_t* const handle = connectToServer();

    ~Connection() { xcb().disconnect(handle); }
};

Canvas::Canvas(std::unique_ptr<Connection> server, u32 id, u32 width, u32 height, u8 depth)
    : server_(std::move(server)), id_(id), width_(width), height_(height), depth_(depth)
{
}

Canvas::~Canvas() = default;

std::unique_ptr<Canvas> Canvas::open(u64 id)
{
    if (id > 0xFFFFFFFF || !xcb().isComplete) return nullptr;
    auto server = std::make_unique<Connection>();
    const auto request = xcb().get_geometry(server->handle, static_cast<u32>(id));
    const auto geometry = owned(xcb().get_geometry_reply(server->handle, request, nullptr));
    if (!geometry) return nullptr;
    return std::unique_ptr<Canvas>(
        new Canvas(std::move(server), static_cast<u32>(id), geometry->width, geometry->height, geometry->depth));
}

bool Canvas::isWindow() const
{
    const auto request = xcb().get_window_attributes(server_->handle, id_);
    return owned(xcb().get_window_attributes_reply(server_->handle, request, nullptr)) != nullptr;
}

bool Canvas::draw(const PixelRows& rows, i32 x, i32 y)
{
    constexpr i64 coordinateLimit = 32768; // coordinates are signed 16-bit numbers
    constexpr u32 bandPixels = 65000;      // a request is limited to 256 KB, and a pixel has 4 bytes
    const i64 left = std::max(x, 0), right = std::min({x + i64{rows.width}, i64{width_}, coordinateLimit});
    const i64 top = std::max(y, 0), bottom = std::min({y + i64{rows.height}, i64{height_}, coordinateLimit});
    if (left >= right || top >= bottom) return true;

    xcb_connection_t* const server = server_->handle;
    if (xcb().connection_has_error(server)) return false;
    const bool highByteFirst = xcb().get_setup(server)->image_byte_order == XCB_IMAGE_ORDER_MSB_FIRST;
    const u32 context = xcb().generate_id(server);
    xcb().create_gc(server, context, id_, 0, nullptr);

    const u32 width = static_cast<u32>(right - left), bandRows = bandPixels / width;
    std::vector<u32> band;
    std::vector<xcb_void_cookie_t> requests;
    for (i64 first = top; first < bottom; first += bandRows) {
        const u32 height = static_cast<u32>(std::min<i64>(bandRows, bottom - first));
        band.resize(width * height);
        for (u32 row = 0; row < height; ++row)
            convertRow(&band[row * width], rows.top + (first + row - y) * rows.step + (left - x) * rows.bytesPerPixel,
                       width, rows.bytesPerPixel);
        if (highByteFirst)
            for (u32& pixel : band) pixel = __builtin_bswap32(pixel);
        requests.push_back(xcb().put_image_checked(server, XCB_IMAGE_FORMAT_Z_PIXMAP, id_, context, width, height, left,
                                                   first, 0, depth_, band.size() * sizeof(u32),
                                                   reinterpret_cast<const u8*>(band.data())));
    }
    const auto wasAccepted = [&](xcb_void_cookie_t request) { return !owned(xcb().request_check(server, request)); };
    return std::ranges::all_of(requests, wasAccepted) && !xcb().connection_has_error(server);
}
