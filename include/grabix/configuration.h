/* Interface files and camera files, for configuration tools.

   Both kinds lie in the folder that grabixuGetInterfaceFilePathA gives, and are found there without regard to case. An
   interface file (.qif) belongs to a board: it holds the board's serial number and names a camera file for each channel
   of each port. Its name includes the extension here, and is never a path. A camera file (.qcf) sets a port up for its
   camera; a name with / or \ is a path. Tavik, Relup and Gorup have camera files of the old style, with sections and
   keys; all others the new, with braces and a section for each type of board.

   Every call reads its files anew, upgrades older versions in memory, and may come from any thread. A file is replaced
   whole or not at all. One that is replaced without having been usable stays beside the new one as NAME.old1, .old2 and
   so on; one that can't be read is left alone. Several programs may store at the same time. No pointer may be NULL
   unless that is said.

   Ports and boards may share a camera file, as img0 and img1 do. A store changes the section of the board's type, and
   the camera's attributes and actions, which are those of all; in the old style it changes the settings of all. */
#ifndef GRABIX_CONFIGURATION_H
#define GRABIX_CONFIGURATION_H

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

/* ---- Interface files ----------------------------------------------------------------------------------------------

   Deployment gives each board one of img0.qif, img1.qif and so on: the one with its serial number, so name a copy
   otherwise, such as my.qif. A board's deleted file comes back under its name, unless all are gone. The other boards
   share the first names, as many as there are boards: each gets the file of an absent board of its type, else a new
   one, even in the place of an absent board's. A file whose camera file is missing is made anew. A file of any name
   with serial number 0 goes to the first board of its type. Whatever takes the name of an interface deploys first,
   until that has succeeded once since the kernel driver was loaded. The result is 0 whatever happened. */
int32_t grabixuDeployInterfaceFiles(void);

/* A file that doesn't open gives 0. The type is a bit for the model: Relup 0x2, Somav 0x4, Gorup 0x8, Hesk 0x20, Jalvo
   0x40, Mivra 0x80, Tavik 0x800, Pudex 0x1000, Kimro 0x2000, Nusto 0x4000, Opril 0x8000, Lobet 0x10000, the smart
   camera 0x20000, Pexul 0x40000, Qorba 0x80000, Rusel 0x100000. */
int32_t grabixuGetSerialNumberFromInterfaceFile(const char* interfaceFile, uint32_t* serialNumber);
int32_t grabixuGetInterfaceTypeExFromInterfaceFile(const char* interfaceFile, uint32_t* typeEx);
int32_t grabixuSetSerialNumberInInterfaceFile(const char* interfaceFile, uint32_t serialNumber);

/* That of channel 0. The size is only read, and must be two more than the name's length. */
int32_t grabixuGetCameraFileFromInterfaceFile(const char* interfaceFile, uint32_t port, char* cameraFile,
                                              uint32_t* size);

/* ---- Loading and storing ------------------------------------------------------------------------------------------

   Loading takes an interface in GRABIX_STATE_OPEN and leaves it there. Storing works in any state, and makes a file
   that is missing. The configuration is the interface file with the camera file of the present channel; loading it
   begins with the defaults. The interface file that a port loaded last is the one that imgInterfaceReset loads again.

   A camera file holds what docs/camera-files.md has a statement or key for, in the new style with the triggers and the
   camera's attributes and actions. It lacks all else, such as the region of interest, how images lie in memory, the
   filters of trigger lines, the buffers after an end trigger, the sensor's brightness and the encoder's settings:
   grabixuWriteAttributes keeps that, but no triggers.

   To give a port or board that shares its camera file one of its own, write a new name to IMG_ATTR_CH0_CAMERA_FILE in
   GRABIX_STATE_OPEN and store the configuration. The name has no = in it and no blank or quote at an end. */
int32_t grabixuLoadConfiguration(uint32_t id, const char* interfaceFile);
int32_t grabixuStoreConfiguration(uint32_t id, const char* interfaceFile);
int32_t grabixuLoadInterfaceConfig(uint32_t id, const char* interfaceFile);
int32_t grabixuStoreInterfaceConfig(uint32_t id, const char* interfaceFile);
int32_t grabixuLoadCameraConfig(uint32_t id, const char* cameraFile);

/* Other boards' sections stay. A file that is read but doesn't open for this board is replaced if it is of the new
   style, and an error if of the old. */
int32_t grabixuStoreCameraConfig(uint32_t id, const char* cameraFile);

/* The camera's attributes and actions, and every attribute that the destination takes. The others are passed over
   without an error: only an interface in GRABIX_STATE_OPEN takes all that its model has. Another model keeps the names
   of its camera files. Triggers aren't copied: where both are of one model and then name one camera file, storing the
   copy puts its own triggers, or none, in the place of the stored ones. */
int32_t grabixuCopyBoardConfig(uint32_t sourceId, uint32_t destinationId);

/* ---- What a camera file holds, in any state of the interface ------------------------------------------------------

   A file that can't be read supports nothing, and is no error. The header says what the file serves as it stands; an
   upgrade of the whole may add newer types of board. The first form asks the header. */
int32_t grabixuIsInterfaceSupported(uint32_t id, const char* cameraFile, uint32_t* supported);
int32_t grabixuIsInterfaceSupportedEx(uint32_t id, const char* cameraFile, uint32_t headerOnly, uint32_t* supported);

/* The section of the board's type, with the interface's settings. Only in the new style. Adding one is a store, which
   also replaces the camera's attributes and actions. */
int32_t grabixuAddInterface(uint32_t id, const char* cameraFile);
int32_t grabixuRemoveInterface(uint32_t id, const char* cameraFile);

/* The sizes hold the room; a name that doesn't fit is GRABIX_ERROR_NULL_POINTER. If a buffer is NULL they return the
   room that is needed. The names come also with GRABIX_ERROR_CAMERA_FILE_WRONG_INTERFACE. The old style has no
   manufacturer. Setting the names stores the interface's settings too. */
int32_t grabixuGetManufacturerAndModel(uint32_t id, const char* cameraFile, char* manufacturer,
                                       uint32_t* manufacturerSize, char* model, uint32_t* modelSize);
int32_t grabixuSetManufacturerAndModel(uint32_t id, const char* cameraFile, const char* manufacturer,
                                       const char* model);

/* Names are cut to fit. With `upgrade` an older file is rewritten in the present version if it then serves the board.
 */
int32_t grabixuGetCameraHeaderInfo(uint32_t id, const char* cameraFile, uint32_t upgrade, uint32_t* supported,
                                   char manufacturer[256], char model[256]);

/* Checks the syntax of a new-style file. The name is a path, and isn't looked for in the folder. The result is 0 for a
   good file, 1 for a mistake and -1 when the file can't be read; the message says what is wrong, and in which line. A
   file that is too long or too deeply nested to follow gives 2 and no message. */
int32_t grabixuParse(const char* path, char* message, uint32_t size);

/* Kept for older programs. Gives the error of opening the file, else GRABIX_ERROR_CANNOT_PERFORM, and never a text. */
int32_t grabixuGetCameraFileErrorText(uint32_t id, const char* cameraFile, char* text, uint32_t size);

#ifdef __cplusplus
}
#endif

#endif
