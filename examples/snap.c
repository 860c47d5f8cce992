/* Takes one image and saves it.

   Every function returns a status. 0 is success; imgShowError puts any other into words. */
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

#include "grabix/grabix.h"

static void report(int32_t status, const char* step)
{
    char text[255];
    imgShowError(status, text);
    fprintf(stderr, "%s: %s (0x%08X)\n", step, text, (unsigned)status);
}

static void check(int32_t status, const char* step)
{
    if (status == 0) return;
    report(status, step);
    exit(1);
}

static const char* modelOf(const char* interfaceName)
{
    static const struct {
        uint32_t typeCode;
        const char* name;
    } models[] = {{0x6011, "Tavik"}, {0x6012, "Relup"}, {0x6014, "Somav"}, {0x6015, "Pudex"}, {0x6016, "Gorup"},
                  {0x6017, "Hesk"},  {0x6018, "Jalvo"}, {0x6019, "Kimro"}, {0x6020, "Lobet"}, {0x6021, "Mivra"},
                  {0x6022, "Nusto"}, {0x6023, "Opril"}, {0x6024, "Pexul"}, {0x6025, "Qorba"}, {0x6026, "Rusel"}};
    uint32_t interfaceId, typeCode = 0;
    if (imgInterfaceOpen(interfaceName, &interfaceId) != 0) return "(doesn't open)";
    imgGetAttribute(interfaceId, IMG_ATTR_INTERFACE_TYPE, &typeCode);
    imgClose(interfaceId, 1);
    for (size_t i = 0; i < sizeof models / sizeof *models; ++i)
        if (models[i].typeCode == typeCode) return models[i].name;
    return "Sevrin smart camera";
}

/* So that img2 comes before img10. */
static int compareNames(const void* first, const void* second)
{
    const int longer = (int)strlen(first) - (int)strlen(second);
    return longer ? longer : strcmp(first, second);
}

static void showUsage(FILE* out)
{
    enum { most = 256 };
    static char names[most][255];
    uint32_t count = 0;
    while (count < most && imgInterfaceQueryNames(count, names[count]) == 0) ++count;
    qsort(names, count, sizeof *names, compareNames);
    fprintf(out, "Usage: snap [INTERFACE [FILE.png]]    (img0 and snap.png if left out)\nInterfaces:\n");
    for (uint32_t i = 0; i < count; ++i) {
        const int length = (int)(strlen(names[i]) - strlen(".qif"));
        fprintf(out, "  %-7.*s %s\n", length, names[i], modelOf(names[i]));
    }
}

int main(int argc, char** argv)
{
    const char* interfaceName = argc > 1 ? argv[1] : "img0";
    const char* fileName = argc > 2 ? argv[2] : "snap.png";
    uint32_t interfaceId, session, width, height;
    void* image = NULL; /* the library provides the buffer */

    if (strcmp(interfaceName, "--help") == 0 || strcmp(interfaceName, "-h") == 0) {
        showUsage(stdout);
        return 0;
    }
    const int32_t opening = imgInterfaceOpen(interfaceName, &interfaceId);
    if (opening != 0) {
        report(opening, interfaceName);
        showUsage(stderr);
        return 1;
    }
    check(imgSessionOpen(interfaceId, &session), "Opening a session");
    check(imgGetAttribute(session, IMG_ATTR_ROI_WIDTH, &width), "Reading the width");
    check(imgGetAttribute(session, IMG_ATTR_ROI_HEIGHT, &height), "Reading the height");

    check(imgSetAttribute2(session, IMG_ATTR_FRAMEWAIT_MSEC, 5000u), "Setting the time limit");
    check(imgSnap(session, &image), "Taking an image");
    const int32_t saving = imgSessionSaveBufferEx(session, image, fileName);
    if (saving != 0) {
        report(saving, fileName);
        fprintf(stderr, "It must be a .png file in a folder that you may write into.\n");
        return 1;
    }

    check(imgClose(session, 1), "Closing the session");
    check(imgClose(interfaceId, 1), "Closing the board"); /* frees the image's buffer too */
    printf("Took an image of %u x %u pixels from %s and saved it as %s.\n", width, height, interfaceName, fileName);
    return 0;
}
