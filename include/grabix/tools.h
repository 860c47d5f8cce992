/* Functions for configuration and diagnostic tools: what the driver knows of boards, attributes and files. Programs
   that only acquire images need none of them. */
#ifndef GRABIX_TOOLS_H
#define GRABIX_TOOLS_H

#include <stddef.h>
#include <stdint.h>

#include "grabix/board_info.h"

#ifdef __cplusplus
extern "C" {
#endif

/* ---- The driver ------------------------------------------------------------------------------------------------ */

int32_t grabixuGetDriverVersion(uint32_t* version);
int32_t grabixuReinitKernel(void); /* looks for boards again */
int32_t grabixuGetErrorTextW(uint32_t status, wchar_t text[255]);

/* ---- Boards -------------------------------------------------------------------------------------------------------

   A board is named by its serial number and needn't be open. */

/* The count holds the room in the array and returns how many boards there are, maybe more. */
int32_t grabixuGetSerialNumber(uint32_t* serialNumbers, uint32_t* count);

/* Two numbers for each device that didn't start. The arrays may be NULL, to learn the room that they need. */
int32_t grabixuGetFailedDeviceInfo(uint32_t* count, uint32_t* first, uint32_t* second);

int32_t grabixuGetConfigurationInfo(uint32_t serialNumber, GrabixBoardInfo* info); /* set its size before */
int32_t grabixuGetBoardName(uint32_t serialNumber, char name[52]);
int32_t grabixuGetNumAcqUnits(uint32_t serialNumber, uint32_t* count); /* 1 for a board that doesn't answer */
int32_t grabixuGetBoardSpecificInfo(uint32_t serialNumber, uint32_t* specificInfo);
int32_t grabixuGetBoardReleaseState(uint32_t serialNumber, uint32_t* releaseState);

/* The kernel driver's answers as it gives them: what the numbers mean is its matter. */
int32_t grabixuIsChipPresent(uint32_t serialNumber, uint32_t chip, uint32_t* isPresent);
int32_t grabixuReadPCIBridge(uint32_t serialNumber, uint16_t first, uint16_t second, uint32_t third, uint32_t fourth,
                             uint32_t* value);

/* Tells the driver how much onboard memory there is, and returns what it knew until then. */
int32_t grabixuSetMorloMemorySize(uint32_t serialNumber, uint32_t size, uint32_t* previousSize);

/* The master interrupt flags that the driver has kept. */
int32_t grabixuGetCachedMasterInterrupts(uint32_t serialNumber, uint8_t* flags);

/* Sends test patterns through the serializer of a Relup board. The status is the first failure. */
int32_t grabixuDoRelupSerializerMicroDiagnostics(uint32_t serialNumber);

/* Registers, as imgRead and imgWrite reach them: so many items of 1, 2 or 4 bytes. */
int32_t grabixuReadBlock(uint32_t serialNumber, uint32_t window, uint32_t offset, uint32_t width, uint32_t count,
                         void* items);
int32_t grabixuWriteBlock(uint32_t serialNumber, uint32_t window, uint32_t offset, uint32_t width, uint32_t count,
                          const void* items);

/* ---- Serial ports of a board --------------------------------------------------------------------------------------

   A count holds the bytes wanted, and returns those transferred.

   The settings are coded as in the attributes IMG_ATTR_UART_...: baud is 115200 divided by the rate (12 for 9600), or
   a rate of 230400 and more itself; stop bits less 1; data bits less 5; parity 0 none, 1 odd, 3 even. The lines DTR and
   RTS stay high with 0. */
int32_t grabixuSerialConnectionOpen(uint32_t serialNumber, uint32_t port, uint32_t baud, uint32_t stopBits,
                                    uint32_t dataBits, uint32_t parity, uint8_t dtr, uint8_t rts, uint32_t* connection);
int32_t grabixuSerialConnectionClose(uint32_t connection);
int32_t grabixuSerialConnectionWrite(uint32_t connection, const uint8_t* bytes, uint32_t* count, uint32_t milliseconds);
int32_t grabixuSerialConnectionRead(uint32_t connection, uint8_t* bytes, uint32_t* count, uint32_t milliseconds);
int32_t grabixuSerialConnectionFlush(uint32_t connection);
int32_t grabixuSerialConnectionGetNumBytesReceived(uint32_t connection, uint32_t* count);

/* ---- Open boards --------------------------------------------------------------------------------------------------

   From here on the id is that of an interface or of a session. */
int32_t grabixuCloseAll(void);
int32_t grabixuGetNumOpenedInterfaces(uint32_t* count); /* boards, whatever number of their ports is open */
int32_t grabixuGetSupportedInterfaceTypes(uint32_t* typeCodes, uint32_t* count); /* NULL: only the count */
int32_t grabixuDebugDumpAccessManager(uint32_t id);                              /* 0 while the board is open */

/* Whether bitstreams of that class are for this model, and loading one. Only third-generation frame grabbers can be
   programmed; others give GRABIX_ERROR_NOT_SUPPORTED. The flag goes to the kernel driver as 0 or 1, and the simulated
   one ignores it. Pass 1, as the library does for IMG_ATTR_ACQUISITION_BITSTREAM. */
int32_t grabixuIsFPGAClassNumberSupported(uint32_t id, uint32_t classNumber, uint32_t* isSupported);
int32_t grabixuProgramThirdGenFPGA(uint32_t id, const char* bitstreamFile, uint32_t flag);

/* A board that reaches only the lower 4 GB refuses to acquire on a computer with more, unless this is off. */
int32_t grabixuSet32bitPhysMemLimitEnforcement(uint32_t id, uint8_t enforce);
int32_t grabixuDisable32bitPhysMemLimitEnforcement(uint32_t id);

/* What was sent, expected and received when the camera last gave a wrong answer to a command of its camera file. The
   size holds the room and returns the characters written, the terminator included; NULL: only the size of the whole
   text. */
int32_t grabixuShowSerialError(uint32_t id, char* text, uint32_t* size);

/* ---- States and buffers ---------------------------------------------------------------------------------------- */

enum {
    GRABIX_STATE_CLOSED = 0x1,
    GRABIX_STATE_OPEN = 0x10,
    GRABIX_STATE_CAMERA_INITIALIZED = 0x100, /* after imgInterfaceOpen */
    GRABIX_STATE_CONFIGURED = 0x1000,
    GRABIX_STATE_COMMITTED = 0x8000,
    GRABIX_STATE_ARMED = 0x20000,
    GRABIX_STATE_ACQUIRING = 0x100000,
    GRABIX_STATE_STOPPED = 0x10000000
};

/* Goes through every state between. An error ends the way up where it happens; the way down is always gone to its end.
 */
int32_t grabixuChangeExecutionState(uint32_t id, uint32_t state);
int32_t grabixuGetExecutionState(uint32_t id, uint32_t* state);
int32_t grabixuValidate(uint32_t id); /* do the settings go together? */

/* As imgSessionConfigure. A list that is owned goes when the session gets another. */
int32_t grabixuSessionConfigure(uint32_t session, uint32_t bufferList, uint8_t owned);

/* Until the board has the image of that number, or the computer's memory. The time limit is for each buffer that is
   still to come; that of the second is IMG_ATTR_FRAMEWAIT_MSEC. */
int32_t grabixuWaitForBufferAcquired(uint32_t session, uint32_t milliseconds, uint32_t number);
int32_t grabixuWaitForBufferTransferred(uint32_t session, uint32_t number);

/* As imgSessionCopyBufferByNumber with GRABIX_OVERWRITE_GET_OLDEST. */
int32_t grabixuSessionCopyBufferByNumber(uint32_t session, uint32_t number, void* destination, uint32_t* copiedNumber,
                                         uint32_t* copiedIndex);

/* Moves an image out of the board's own memory. */
int32_t grabixuSessionGetOnboardBuffer(uint32_t session, uint32_t number, uint32_t* actualNumber, uint32_t* index);

/* ---- Regions and windows ------------------------------------------------------------------------------------------

   A result that isn't wanted may be NULL. */

/* The region of interest as it is stored, before it is fitted to the window and the taps. */
int32_t grabixuSessionConfigureROIInternal(uint32_t session, uint32_t top, uint32_t left, uint32_t height,
                                           uint32_t width);
int32_t grabixuSessionGetROIInternal(uint32_t session, uint32_t* top, uint32_t* left, uint32_t* height,
                                     uint32_t* width);

/* As imgSessionFitROI, for the acquisition window; not while the session acquires. The session keeps its window, but
   loses its setup. With offsetsFirst the window moves before its size changes. */
int32_t grabixuSessionFitAcqWindow(uint32_t session, uint32_t mode, uint32_t offsetsFirst, uint32_t top, uint32_t left,
                                   uint32_t height, uint32_t width, uint32_t* fittedTop, uint32_t* fittedLeft,
                                   uint32_t* fittedHeight, uint32_t* fittedWidth);

/* ---- Attributes ------------------------------------------------------------------------------------------------ */

/* Types of values. */
enum {
    GRABIX_TYPE_U32 = 1,
    GRABIX_TYPE_DOUBLE = 2,
    GRABIX_TYPE_LINES = 3, /* 64 of uint32_t */
    GRABIX_TYPE_RECT = 4,
    GRABIX_TYPE_STRING = 5,
    GRABIX_TYPE_WAVEFORM = 6, /* 32 of uint32_t */
    GRABIX_TYPE_U64 = 7,
    GRABIX_TYPE_BOOL = 8
};

/* The texts are the library's, and stay as long as the process. An unknown id is GRABIX_ERROR_DEVICE_UNSUPPORTED. */
int32_t grabixuGetAttributeName(uint32_t id, uint32_t attribute, const char** name);
int32_t grabixuGetAttributeDisplayName(uint32_t id, uint32_t attribute, const char** name);
int32_t grabixuGetAttributeType(uint32_t id, uint32_t attribute, uint32_t* type);

/* What the board and its port have. The count holds the room and returns how many there are; NULL: only the count. */
typedef struct {
    uint32_t type; /* truth values as GRABIX_TYPE_U32 */
    uint32_t id;
} GrabixAttributeKey;
int32_t grabixuGetAttributeKeys(uint32_t id, GrabixAttributeKey* keys, uint32_t* count);

/* What the board's model has, in the categories that the mask selects; 15 is all. Each attribute is in one, and they
   serve only this choice: roughly, 1 has those for applications, 2 and 4 the rarer ones, and 8 the internal. The count
   holds the room and returns how many ids were written. */
int32_t grabixuGetAvailableAttributeKeyCount(uint32_t id, uint32_t categories, uint32_t* count);
int32_t grabixuGetAvailableAttributeKeys(uint32_t id, uint32_t categories, uint32_t* attributes, uint32_t* count);

/* All attributes as a text file, without triggers and the camera's own attributes; not while the session acquires. They
   are read into an interface in GRABIX_STATE_OPEN. */
int32_t grabixuWriteAttributes(uint32_t id, const char* path);
int32_t grabixuReadAttributes(uint32_t id, const char* path);

/* ---- Reference levels of analog boards ------------------------------------------------------------------------- */

/* Ends what the session does, snaps an image into the library's buffer with the levels wide open, and finds the
   voltages that 1 and 99 percent of the pixels lie below. They are meant for IMG_ATTR_BLACK_REF_VOLT and
   IMG_ATTR_WHITE_REF_VOLT, which keep their values unless the snap fails. Boards without these attributes give
   GRABIX_ERROR_CANNOT_PERFORM. */
int32_t grabixuAutoExposureNonSamsung(uint32_t session, double* blackLevel, double* whiteLevel);

/* ---- The light of a smart camera ----------------------------------------------------------------------------------

   The light gets no current until the limits of its head are known. There are three ways: write the head's name to
   IMG_ATTR_LIGHTING_HEAD, if it is in the file that is named after the interface, such as img15.qlf beside img15.qif;
   write the four limits as attributes; or load a record. Currents are in the unit of IMG_ATTR_LIGHTING_CURRENT. */
#define GRABIX_MAX_CURVE_POINTS 32
#pragma pack(push, 4)
typedef struct {
    uint32_t reserved;
    double version;

    /* The head's name is these four and entrySigner, with "::" between them. It has none when one of the four is empty,
       and then its limits can be changed as attributes. Every text must end within its field. */
    char identity1[64], identity2[64], identity3[32], identity4[32];

    /* Carried only: the library checks no signature. */
    char signerName[64], signerPublicKey[1024], masterSignerName[64], masterSignature[1024];
    char entrySigner[64], entrySignature[1024];

    /* Empty, or in place of the fields below: the text "algorithm;current;duty cycle;(x, y)(x, y)..." with two
       hexadecimal digits for each character, and eight more for the CRC-32 of those digits. */
    char payload[2048];

    uint32_t algorithm; /* 0 */
    double maxCurrentContinuous;
    double maxDutyCycleStrobed; /* percent; above it strobes get no more than continuous light */
    struct {
        double x, y; /* strobes of x milliseconds may get the current y; shortest first */
    } curve[GRABIX_MAX_CURVE_POINTS];
    uint64_t curveCount; /* at least 1 */
} GrabixLightHeadConfiguration;
#pragma pack(pop)

/* The record is copied. Not while the session acquires; one that is set up loses its setup. Without a lighting
   controller, and for an unknown id, the status is GRABIX_ERROR_CANNOT_PERFORM. */
int32_t grabixuLoadLightingLimits(uint32_t id, const GrabixLightHeadConfiguration* configuration);

/* ---- Folders and interface files ------------------------------------------------------------------------------- */

/* The folder of interface files and camera files, and that of the diagnostics: none until the file `parameters`
   begins with a line "Path To Diagnostics=FOLDER". Texts of char are UTF-8. */
int32_t grabixuGetInterfaceFilePathW(wchar_t path[260]);
int32_t grabixuGetInterfaceFilePathA(char path[520]);
int32_t grabixuGetDiagnosticsPathW(wchar_t path[260]);
int32_t grabixuGetDiagnosticsPathA(char path[520]);

/* Which interface file belongs to the board. That is kept for all programs, and outlasts this one. Until
   deployment (configuration.h) has chosen one, the first call fails. */
int32_t grabixuGetActiveInterfaceFile(uint32_t serialNumber, char name[520]);
int32_t grabixuSetActiveInterfaceFile(uint32_t serialNumber, const char* name);

/* ---- Kept for older programs; these never succeed -------------------------------------------------------------- */

int32_t grabixuCameraAttributeStringCopyValue(uint32_t id, ...);
int32_t grabixuDumpOzu(uint32_t id);

#ifdef __cplusplus
}
#endif

#endif
