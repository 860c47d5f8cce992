/*
 * Runs Xvfb as a child process and draws on it through its own xcb connection. The constructor
 * starts the server, learns its display number through a pipe, publishes it in DISPLAY and
 * connects. The drawing functions queue their requests and check the last one, which makes them
 * wait for the server. stop() ends the child, either on request or from the destructor.
 */
#include "tests/support/virtual_screen.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <xcb/xcb.h>

#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <string>

namespace {

void check(xcb_connection_t* connection, xcb_void_cookie_t request)
{
    // Waits until the server has handled the request, and returns null on success. The server
    // works through a connection's requests in order, so the earlier ones are done too.
    if (xcb_request_check(connection, request)) throw std::runtime_error("the X server refused a request");
}

} // namespace

// The server finds a free display, and writes its number into the pipe when it is ready.
VirtualScreen::VirtualScreen()
{
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    const std::string descriptor = std::to_string(ends[1]);
    const std::string screen = std::to_string(width) + "x" + std::to_string(height) + "x24";
    server_ = fork();
    if (server_ == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM); // ends the server even if the test crashes
        execlp("Xvfb", "Xvfb", "-displayfd", descriptor.c_str(), "-screen", "0", screen.c_str(), "-nolisten", "tcp",
               "-noreset", "-extension", "GLX", nullptr);
        // Reached only if Xvfb can't be started. _exit() skips the exit handlers and static
        // destructors that the child has copied from the test.
        _exit(1);
    }
    // As long as this process held the writing end, read() below would wait forever if the server
    // died without an answer.
    close(ends[1]);
    std::string display = ":";
    // For example, "1", "0" and a newline give ":10". If the server ends early, ":" remains and
    // the connection fails.
    for (char digit; read(ends[0], &digit, 1) == 1 && digit != '\n';) display += digit;
    close(ends[0]);

    // Must come before xcb_connect(), which takes the display from this variable when its first
    // argument is null.
    setenv("DISPLAY", display.c_str(), 1);
    connection_ = xcb_connect(nullptr, nullptr);
    if (xcb_connection_has_error(connection_)) {
        // The destructor doesn't run when a constructor throws, so the child must be ended here.
        stop();
        throw std::runtime_error("Xvfb didn't start");
    }
    root_ = xcb_setup_roots_iterator(xcb_get_setup(connection_)).data->root;
}

VirtualScreen::~VirtualScreen()
{
    xcb_disconnect(connection_);
    stop();
}

void VirtualScreen::stop()
{
    // Makes a second call harmless, as when the destructor follows a test's own stop(). It also
    // keeps 0 and -1 from kill(), which would signal the whole process group or every process
    // within reach.
    if (server_ <= 0) return;
    kill(server_, SIGTERM);
    // Collects the child, so it has really ended on return and leaves no zombie.
    waitpid(server_, nullptr, 0);
    server_ = 0;
}

u32 VirtualScreen::createWindow(u32 width, u32 height)
{
    const u32 window = xcb_generate_id(connection_), black = 0;
    xcb_create_window(connection_, XCB_COPY_FROM_PARENT, window, root_, 0, 0, width, height, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, XCB_CW_BACK_PIXEL, &black);
    // If the creation failed, the window doesn't exist and this request is refused, so one check
    // covers both.
    check(connection_, xcb_map_window_checked(connection_, window));
    return window;
}

u32 VirtualScreen::createPixmap(u32 width, u32 height, u8 depth)
{
    const u32 pixmap = xcb_generate_id(connection_), context = xcb_generate_id(connection_);
    const xcb_rectangle_t all = {0, 0, static_cast<u16>(width), static_cast<u16>(height)};
    xcb_create_pixmap(connection_, depth, pixmap, root_, width, height);
    xcb_create_gc(connection_, context, pixmap, 0, nullptr);
    // A new pixmap has undefined contents. The context has the default foreground 0, so filling
    // the whole area makes it black.
    check(connection_, xcb_poly_fill_rectangle_checked(connection_, pixmap, context, 1, &all));
    return pixmap;
}

void VirtualScreen::destroyWindow(u32 window)
{
    check(connection_, xcb_destroy_window_checked(connection_, window));
}

std::vector<u32> VirtualScreen::readPixels(u32 drawable, u32 width, u32 height) const
{
    // The plane mask leaves out the top byte, which keeps it 0 in each pixel.
    const auto request = xcb_get_image(connection_, XCB_IMAGE_FORMAT_Z_PIXMAP, drawable, 0, 0, width, height, 0xFFFFFF);
    xcb_get_image_reply_t* const image = xcb_get_image_reply(connection_, request, nullptr);
    // The reply is null on an error, for example if the rectangle reaches beyond a pixmap's edge.
    if (!image) throw std::runtime_error("the X server has no such pixels");
    std::vector<u32> pixels(width * height);
    // Expects 4 bytes per pixel without gaps between rows, so a full screen of 1280 x 1024 takes
    // 5242880 bytes.
    std::memcpy(pixels.data(), xcb_get_image_data(image), pixels.size() * sizeof(u32));
    std::free(image);
    return pixels;
}
