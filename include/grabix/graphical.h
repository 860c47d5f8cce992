/* Functions for the graphical environment and for .NET, beside those of grabix.h with the same names. */
#ifndef GRABIX_GRAPHICAL_H
#define GRABIX_GRAPHICAL_H

#include <stddef.h>
#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

/* ---- What a host must offer ---------------------------------------------------------------------------------------

   Programs of the dataflow environment Tessel run in a host that brings the run time: the five functions below. The
   library never loads it. It takes the first of these, anew at every call and for each thread:

     1. the module in the calling thread's slot, if SetTslRTTLSIndex has named one
     2. the module given to SetTslRTModule
     3. the program itself, if it exports TslRTVersion (of any type) or TslRTNewHandle
     4. a loaded library whose SONAME is libtslrt.so, else libtslffrt.so

   Where the run time or one of its functions is needed and missing, that is said once on stderr, and the status is
   GRABIX_ERROR_INSTALLATION_CORRUPT. So it is without the image services. */
void SetTslRTModule(void* module);     /* a handle from dlopen; it must stay loaded */
void SetTslRTTLSIndex(uint32_t index); /* a pthread_key_t, or 0xFFFFFFFF for none */

/* A handle points to a pointer to a block. Blocks begin with their count, and texts have no terminator. */
typedef struct TslString {
    uint32_t length;
    char text[1];
} TslString;
typedef struct TslIntArray {
    int32_t count;
    int32_t values[1];
} TslIntArray;

/* The image is an OptraImage: image_objects.h tells how to make, read and end one. The name is only carried; in a value
   that the library has written it belongs to the image. */
typedef struct TslImage {
    TslString** name;
    void* image;
} TslImage;

/* The host calls a procedure with its id, from any thread and with none of its own locks held, when the program ends or
   is aborted: the interface is closed then, its waits end, its images are let go and its occurrences fire no more.
   DURING_CALL holds until the same thread says it again with no procedure. Withdrawing may come from inside the
   procedure, and for one that isn't registered. TslRTSetCleanup mustn't wait for procedures that run. */
typedef int32_t (*TslCleanup)(uint64_t id);
enum { TSL_CLEANUP_WITHDRAW = 0, TSL_CLEANUP_AT_END = 2, TSL_CLEANUP_DURING_CALL = 6 };
void TslRTSetCleanup(TslCleanup procedure, uint64_t id, int32_t mode);

/* Called on any thread. Of the library it may call imgGetOccurData and imgSessionCancelOccurrences, and nothing else.
 */
void TslRTOccur(uint64_t occurrence);

void** TslRTNewHandle(size_t size); /* NULL without memory */
void TslRTDisposeHandle(void** handle);

/* 0 and a new handle with the class of the target: "QX.RT.SmartCamera" for a smart camera. */
int32_t TslRTGetTargetClassName(uint64_t context, TslString*** name);

/* ---- Interfaces and buffer lists of graphical programs ------------------------------------------------------------

   Such an interface is closed for its program when that is aborted. Closing takes a session's id too, and closes the
   interface. Any thread may call what follows, and no pointer may be NULL unless that is said. */
int32_t imgInterfaceOpen_Tsl(const char* name, uint32_t* interfaceId);
int32_t imgClose_Tsl(uint32_t id, uint32_t freeResources);

/* The interface owns one list, 0 for none. It is disposed of when another takes its place, and at the close. */
int32_t imgCreateBufList_Tsl(uint32_t session, uint32_t elementCount, uint32_t* bufferList);
int32_t imgAssociateBufListWithInterface_Tsl(uint32_t session, uint32_t bufferList);
int32_t imgGetBufList_Tsl(uint32_t session, uint32_t* bufferList);
int32_t imgDisposeBufList_Tsl(uint32_t session);

/* Makes an image the buffer of an element of that list, unless the list is acquiring. The first gives it the session's
   size and type, and sets IMG_ATTR_ROWPIXELS to suit it; the second takes it as it is, if it is large enough. Channel
   0xFFFFFFFF is the session's. An image stands in a list only once, and can't be resized until the list is gone and no
   setup uses it. For an acquisition into the board's memory the image isn't touched. As in any list, each element needs
   its GRABIX_ITEM_COMMAND from imgSetBufferElement2 before imgSessionConfigure. */
int32_t imgConfigureBuffer_Tsl(uint32_t session, uint32_t index, const TslImage* image, uint32_t channel,
                               uint32_t skipCount);
int32_t imgSetBufferElement_Tsl(uint32_t session, uint32_t index, const TslImage* image, uint32_t channel,
                                uint32_t skipCount);
int32_t imgGetImageFromBufList_Tsl(uint32_t bufferList, uint32_t index, TslImage* image); /* unchanged without one */
int32_t imgEnsureEqualBorders_Tsl(uint32_t session); /* only checks: GRABIX_ERROR_UNEQUAL_BORDERS */

/* Sizes a bare image object for the session, 0 standing for the region's side, and marks its pixels as a driver's. The
   caller takes the mark off with Gen_MarkExternalBuffer. */
int32_t grabixuReconstructImageAndMarkAsExternal(uint32_t session, void* image, uint32_t height, uint32_t width,
                                                 void** pixels, uint32_t* lineWidth);

/* ---- Images out of an acquisition ---------------------------------------------------------------------------------

   Numbers and overwrite modes are those of grabix.h. An extracted image is the list's own, and isn't written into until
   it is released, or the session next extracts, examines, grabs or copies; number -1 only releases. */
int32_t imgExtractBuffer_Tsl(uint32_t session, int32_t number, uint32_t overwriteMode, TslImage* image,
                             uint32_t* actualNumber, uint32_t* width, uint32_t* height);
int32_t imgSessionReleaseBuffer_Tsl(uint32_t session);

/* The image gets the size of what is copied. A rectangle is left, top, right and bottom; an empty one is everything. A
   grab copies the last image at once, or the next. */
int32_t imgCopyAcquiredBuffer_Tsl(uint32_t session, int32_t number, uint32_t overwriteMode,
                                  TslIntArray* const* rectangle, const TslImage* image, uint32_t* copiedNumber,
                                  uint32_t* copiedIndex);
int32_t imgGrabAcquire_Tsl(uint32_t session, uint32_t immediate, const TslImage* image, uint32_t* copiedNumber);

/* imgSessionCopyArea, with the destination behind a pointer. */
int32_t imgSessionCopyAreaTslHelper(uint32_t session, uint32_t index, uint32_t top, uint32_t left, uint32_t height,
                                    uint32_t width, void* const* destination, uint32_t rowPixels, uint32_t waitForNext);

/* ---- Occurrences --------------------------------------------------------------------------------------------------

   These return at once. A thread of the library's waits, examines or copies, and fires the occurrence. imgGetOccurData
   then gives the status of that work, once, with the buffer's number and index and an examined buffer's image (which
   may be NULL). Before that it gives GRABIX_ERROR_BAD_OCCURRENCE, and sets `invalid`. Work that a close overtakes fires
   with an error, also when the port has been opened again. */
int32_t imgSessionWaitBufferWithOccur(uint32_t session, uint32_t number, uint32_t milliseconds,
                                      const uint64_t* occurrence);
int32_t imgSessionExamineBufferWithOccur(uint32_t session, uint32_t number, uint32_t overwriteMode,
                                         const uint64_t* occurrence);
int32_t imgGetOccurData(const uint64_t* occurrence, uint32_t* number, uint32_t* index, TslImage* image,
                        uint32_t* invalid);

/* The destination must stay until the occurrence fires. If it is the pixels of an image, pass that too, else NULL: it
   must have the area's size, the row pixels and the session's type, and serve no other copy. */
int32_t imgSessionCopyAreaWithOccur2(uint32_t session, uint32_t number, uint32_t top, uint32_t left, uint32_t height,
                                     uint32_t width, const TslImage* image, void* destination, uint32_t rowPixels,
                                     uint32_t overwriteMode, const uint64_t* occurrence);
int32_t imgSessionCopyAreaWithOccur(uint32_t session, uint32_t number, uint32_t top, uint32_t left, uint32_t height,
                                    uint32_t width, void* destination, uint32_t rowPixels, uint32_t overwriteMode,
                                    const uint64_t* occurrence);

/* Without keepResult there is no time limit and nothing to collect; without oneShot too, it fires at every signal until
   it is cancelled or a wait fails. An acquisition's start and end are states: such a wait fires every 5 ms while they
   hold. Cancelling is for the waits that keep no result, and may fire them a last time. They fire no more then, but
   each keeps its thread until its signal comes or its wait fails. */
int32_t imgSessionWaitSignalWithOccur2(uint32_t session, uint32_t type, uint32_t signal, uint32_t polarity,
                                       uint32_t milliseconds, uint32_t keepResult, uint32_t oneShot,
                                       const uint64_t* occurrence);
int32_t imgSessionWaitSignalWithOccur(uint32_t session, int32_t signal, uint32_t polarity, uint32_t milliseconds,
                                      uint32_t keepResult, uint32_t oneShot, const uint64_t* occurrence);
int32_t imgSessionCancelOccurrences(uint32_t session, uint8_t fire);

/* ---- Other functions in the environment's forms -------------------------------------------------------------------

   A handle that is returned is the host's, and takes the place of one that was there, which is disposed of. */
int32_t imgStoreCameraConfigToString_Tsl(uint32_t session, TslString*** text);

/* The ids of the attributes to offer for the target, in ascending order. `filtered` is 0, and so is the status, when
   they can't be given or the filter is off. The second sets the filter, or reads it. */
int32_t grabixuGetFilteredIDs_Tsl(uint32_t unused, uint32_t* filtered, TslIntArray*** ids, uint64_t context);
int32_t grabixuConfigureFilter_Tsl(int32_t set, uint32_t* value);

/* imgPulseCreate2 and imgPulseStart in one; the pulse goes when its last session closes. Its timebase can't change. */
int32_t imgPulseStart_Tsl(uint32_t session, uint32_t timebase, uint32_t delay, uint32_t width, uint32_t gateType,
                          uint32_t gate, uint32_t gatePolarity, uint32_t outputType, uint32_t output,
                          uint32_t outputPolarity, uint32_t mode, uint32_t* pulse);
int32_t imgPulseUpdate_Tsl(uint32_t pulse, uint32_t session, uint32_t timebase, uint32_t delay, uint32_t width);

/* Sets these when the acquisition is done, on a thread of the library's. */
int32_t imgPopScalingAndROIOnFinished_Tsl(uint32_t session, uint32_t channel, uint32_t hScale, uint32_t vScale,
                                          uint32_t height, uint32_t left, uint32_t top, uint32_t width);

/* A truth value is one byte. */
int32_t imgGetAttribute_Tsl(uint32_t id, uint32_t attribute, uint8_t* value);
int32_t imgSetAttribute_Tsl(uint32_t id, uint32_t attribute, const uint8_t* value);
int32_t imgSessionSetROI_Tsl(uint32_t session, uint32_t top, uint32_t left, uint32_t height, uint32_t width);

/* An image of pixels 0x00RRGGBB in its 256 most frequent colors, of five bits each for red, green and blue; any other
   color becomes the nearest of them. There are width times height indices into the palette. */
int32_t imgQuantize_Tsl(const uint32_t* pixels, uint32_t width, uint32_t height, uint32_t rowPixels,
                        uint32_t palette[256], uint8_t* indices);

/* ---- .NET ---------------------------------------------------------------------------------------------------------

   A setup takes a list of the caller's with an element for each buffer, or 0. */
int32_t imgRingSetup_dotNET(uint32_t session, uint32_t count, void* buffers[], uint32_t skipCount, uint32_t startNow,
                            uint32_t bufferList);
int32_t imgSequenceSetup_dotNET(uint32_t session, uint32_t count, void* buffers[], const uint32_t skipCounts[],
                                uint32_t startNow, uint32_t asynchronous, uint32_t bufferList);
int32_t imgExtractBuffer_dotNET(uint32_t session, uint32_t number, uint32_t unused, uint32_t* actualNumber,
                                uint32_t* index);

#ifdef __cplusplus
}
#endif

#endif
