// All requests to the kernel driver `grabixk`, with the number, the result and the arguments of each. A DeviceRequest
// also has the handle of the board as its first argument. So does a ReleaseRequest, which takes effect even if the
// status already holds an error. An argument named `block` is the reference number of a MemoryBlock. Arguments named
// `zero` and `one` always have this value.
#pragma once

#include "protocol/front_end_records.h"
#include "protocol/records.h"
#include "protocol/request.h"
#include "protocol/routing_records.h"

// ---- Finding and opening boards -----------------------------------------------------------------------------------

inline constexpr DriverRequest<0, u32()> kernelGetNumBoards;
inline constexpr DriverRequest<1, u32(u32* serialNumbers, u32 capacity)> kernelGetSerialNumbers; // returns the count
inline constexpr DriverRequest<2, u32(u32 serialNumber, u32 kind, u32* device, u8* firstOpen)> kernelOpenDevice;
inline constexpr DeviceRequest<3, u32(BoardInfo*)> kernelGetDeviceInfo;
inline constexpr DeviceRequest<14, u32()> kernelCloseDevice;
inline constexpr DriverRequest<101, u32()> kernelGetNumFailedDevices;
inline constexpr DriverRequest<102, u32(u32 block)> kernelGetFailedDeviceInfo;
inline constexpr DriverRequest<105, u32()> kernelReinit;

// ---- Registers ----------------------------------------------------------------------------------------------------

inline constexpr DeviceRequest<4, u8(u32 window, u32 offset)> kernelRead8;
inline constexpr DeviceRequest<5, u16(u32 window, u32 offset)> kernelRead16;
inline constexpr DeviceRequest<6, u32(u32 window, u32 offset)> kernelRead32;
inline constexpr DeviceRequest<140, u32(u32 window, u32 offset, u64* value)> kernelRead64;
inline constexpr DeviceRequest<8, u32(u32 window, u32 offset, u8 value)> kernelWrite8;
inline constexpr DeviceRequest<9, u32(u32 window, u32 offset, u16 value)> kernelWrite16;
inline constexpr DeviceRequest<10, u32(u32 window, u32 offset, u32 value)> kernelWrite32;
inline constexpr DeviceRequest<141, u32(u32 window, u32 offset, u64 value)> kernelWrite64;
inline constexpr DeviceRequest<108, u32(u32 window, u32 offset, u32 block, u32 count)> kernelReadBlock8;
inline constexpr DeviceRequest<109, u32(u32 window, u32 offset, u32 block, u32 count)> kernelReadBlock16;
inline constexpr DeviceRequest<7, u32(u32 window, u32 offset, u32 block, u32 count)> kernelReadBlock32;
inline constexpr DeviceRequest<106, u32(u32 window, u32 offset, u32 block, u32 count)> kernelWriteBlock8;
inline constexpr DeviceRequest<107, u32(u32 window, u32 offset, u32 block, u32 count)> kernelWriteBlock16;
inline constexpr DeviceRequest<11, u32(u32 window, u32 offset, u32 block, u32 count)> kernelWriteBlock32;
inline constexpr DeviceRequest<12, u32()> kernelBeginRegisterWrite; // before a write to the calibration memory
inline constexpr DeviceRequest<13, u32()> kernelEndRegisterWrite;   // after the write

// ---- Memory and parameters ----------------------------------------------------------------------------------------

inline constexpr DriverRequest<17, u32(u32 size, u8 contiguous, u8 below4GB, u32 alignment, KernelMemoryDescriptor*)>
    kernelAllocateMemory;
inline constexpr DriverRequest<18, u32(KernelMemoryDescriptor*)> kernelFreeMemory;
inline constexpr DriverRequest<83, u32(i32 index, wchar_t* text, u32 size)> kernelGetParameterPath;
inline constexpr DriverRequest<90, u32(const wchar_t* subkey)> kernelDeleteParametersSubkey;
inline constexpr DriverRequest<91, u32(const wchar_t* subkey, const wchar_t* name, wchar_t* text, u32 size)>
    kernelGetParametersValue;
inline constexpr DriverRequest<92, u32(const wchar_t* subkey, const wchar_t* name, const wchar_t* text)>
    kernelSetParametersValue;
inline constexpr DriverRequest<93, u32()> kernelGetDeployFlag;
inline constexpr DriverRequest<94, u32(u8 deployed)> kernelSetDeployFlag;

// ---- Services of a board ------------------------------------------------------------------------------------------

inline constexpr DeviceRequest<26, u32(u32 channel, u8 detectAgain, u32* size)> kernelGetOnboardMemoryInfo;
inline constexpr DeviceRequest<95, u32(u32 size)> kernelSetMorloMemorySize;
inline constexpr DeviceRequest<97, u8()> kernelGetCachedMasterInterrupts;
inline constexpr DeviceRequest<99, u32(u8 pattern)> kernelRelupSerializerTest1;
inline constexpr DeviceRequest<100, u32(u8 first, u8 second, u8 third)> kernelRelupSerializerTest2;
inline constexpr DeviceRequest<111, u32(u32 chip)> kernelIsChipPresent;
inline constexpr DeviceRequest<113, u8(const wchar_t* path, u8 flag, u32 openUnits)> kernelProgramFPGAFromFile;
inline constexpr DeviceRequest<121, u8()> kernelHasExtendedIO;
inline constexpr DeviceRequest<122, u32(u16, u16, u32, u32)> kernelReadPCIBridge;
inline constexpr DeviceRequest<123, u32(u32* bus, u32* device, u32* function)> kernelGetPCILocation;
inline constexpr DeviceRequest<130, u32(i32* busChipThenFPGA)> kernelGetChipTemperature;
inline constexpr DeviceRequest<142, u32(u32 channel)> kernelGetBoardHealth; // returns 0 if the board is healthy

// ---- Acquisition --------------------------------------------------------------------------------------------------

inline constexpr DeviceRequest<15, u32(u32 channel, const BufferListDescriptorBlock*)> kernelLockBufferList;
inline constexpr ReleaseRequest<16, u32(u32 channel)> kernelUnlockBufferList;
inline constexpr DeviceRequest<35, u32(u32 channel, const BufferListDescriptorBlock*, const AcquisitionSetupRecord*,
                                       const FrontEndBlock*)>
    kernelCommitAcquisition;
inline constexpr ReleaseRequest<75, u32(u32 channel)> kernelUncommitAcquisition;
inline constexpr DeviceRequest<36, u32(u32 channel)> kernelArmAcquisition;
inline constexpr DeviceRequest<38, u32(u32 channel, u8 detectVideo)> kernelStartAcquisition;
inline constexpr ReleaseRequest<39, u32(u32 channel)> kernelStopAcquisition;
inline constexpr ReleaseRequest<128, u32(u32 channel, u32* lastBuffer)> kernelStopAcquisitionThirdGen;
inline constexpr ReleaseRequest<74, u32(u32 channel)> kernelLeaveStopped;
inline constexpr DeviceRequest<72, u32(u32 channel, u32 resource)> kernelReserveAcquisitionResources;
inline constexpr DeviceRequest<73, u32(u32 channel)> kernelReleaseAcquisitionResources;
inline constexpr DeviceRequest<114, u32(u32 channel, ChannelArea*)> kernelSetStatusBlock;

inline constexpr DeviceRequest<42, u32(u32 channel, u32* number)> kernelGetLastTransferredBufferNumber;
inline constexpr DeviceRequest<44, u32(u32 channel, u32* number)> kernelGetLastAcquiredBufferNumber;
inline constexpr DeviceRequest<43, u32(u32 channel)> kernelGetLastTransferredBufferIndex;
inline constexpr DeviceRequest<45, u32(u32 channel)> kernelGetLastAcquiredBufferIndex;
// Both return 0 if the buffer has already been transferred or acquired, so that there is nothing to wait for.
inline constexpr DeviceRequest<49, u32(u32 channel, u32 number)> kernelArmTransferredWait;
inline constexpr DeviceRequest<50, u32(u32 channel, u32 number)> kernelArmAcquiredWait;
inline constexpr DeviceRequest<51, u32(u32 channel)> kernelDisarmTransferredWait;
inline constexpr DeviceRequest<52, u32(u32 channel)> kernelDisarmAcquiredWait;
inline constexpr DeviceRequest<86, u32(u32 channel, u32 index)> kernelGetBufferActualHeight;
inline constexpr DeviceRequest<84, u32(u32 channel)> kernelGetLostFrameCount;
inline constexpr DeviceRequest<85, u32(u32 channel, u32* numbers, u32 capacity)> kernelGetLostFramesList;

inline constexpr DeviceRequest<40, u32(u32 channel, u32 number, u32* actual, u32* index, u32 overwriteMode)>
    kernelExamineBuffer;
inline constexpr ReleaseRequest<41, u32(u32 channel, u32 number)> kernelReleaseExaminedBuffer;
inline constexpr DeviceRequest<98, u32(u32 channel, u32 zero, u64 destination, u32 size, u8 one)>
    kernelPrepareOnboardCopy;
inline constexpr DeviceRequest<54, u32(u32 channel, u32 number, u32* actual, u32* index, u32 overwriteMode)>
    kernelReadOnboardBuffer;
inline constexpr ReleaseRequest<55, u32(u32 channel, u32 number)> kernelReleaseOnboardBuffer;

inline constexpr DeviceRequest<46, u32(u64 event)> kernelRegisterInterruptEvent;
inline constexpr DeviceRequest<47, u32()> kernelUnregisterInterruptEvent;
inline constexpr DeviceRequest<48, u32(u8 clear, InterruptStatusSnapshot*)> kernelReadInterruptStatus;

inline constexpr DeviceRequest<53, u32(u32 left, u32 width, u32 top, u32 height)> kernelProgramControlFPGAROI;
inline constexpr DeviceRequest<110, u32(u32 channel, u32 top, u32 height, u32 firstWord, u32 words,
                                        u32 skippedLeadingBytes, u32 skippedTrailingBytes)>
    kernelProgramROIThirdGen;

// If the board's power supply for the camera has a fault, returns 0, and fails with the code of this fault.
inline constexpr DeviceRequest<103, u32(u32 channel)> kernelGetPoCLFault;
inline constexpr DeviceRequest<146, u32(u32 channel, u8 enable)> kernelSetPoCLEnable;
inline constexpr DeviceRequest<148, u32(u32 channel)> kernelGetPoCLStatus;

// ---- Triggers and pulses ------------------------------------------------------------------------------------------

inline constexpr DeviceRequest<58, u32(u32 line, u32 eventSlot)> kernelReserveExtTriggerLine;
inline constexpr DeviceRequest<59, u32(u32 line)> kernelReleaseExtTriggerLine;
inline constexpr DeviceRequest<60, u32(u32 line, u32 internalTrigger)> kernelReserveSynlinkLine;
inline constexpr DeviceRequest<61, u32(u32 line)> kernelReleaseSynlinkLine;
inline constexpr DeviceRequest<116, u32(u32 lineKind, u32 line, u32 zero)> kernelReserveTriggerLine;
inline constexpr DeviceRequest<117, u32(u32 lineKind, u32 line)> kernelReleaseTriggerLine;
inline constexpr DeviceRequest<118, u32(u32 lineKind)> kernelGetTriggerState; // returns a bit for each line
inline constexpr DeviceRequest<115, u32(u32 line, u32 differential)> kernelSetExtTrigDifferential;
inline constexpr DeviceRequest<131, u32(u32 line, u8 differential)> kernelSetExtTrigDifferentialLobet;
inline constexpr DeviceRequest<120, u32(u32 lineKind, u8 enable)> kernelSetTriggerLineFilter;
inline constexpr DeviceRequest<112, u32(u32 channel, u32 destinationKind, u32 destination, u8 connect, u32 sourceKind,
                                        u32 source, u8 invert, u8 isDrive, u32 driveHandle)>
    kernelConfigureTrigger; // returns the handle of the drive, if isDrive is 1
inline constexpr DeviceRequest<145, u32(u32 channel, u32 lineKind, u32 line)> kernelEndDriveKeepingLevel;
inline constexpr DeviceRequest<144, u32(u32 channel)> kernelSendSoftwareTrigger;
inline constexpr DeviceRequest<119, u32(u8 create, u32 channel, u32 slot, const PulseBlock*)> kernelCreatePulse;
inline constexpr DeviceRequest<147, u32(u32 channel, u32 slot, u32 delay, u32 width)> kernelSetPulseTiming;

// ---- Resources of the timing chip `Ozu` ---------------------------------------------------------------------------

inline constexpr DeviceRequest<27, u32(const OzuCounterRecord*)> kernelOzuCounterResource;
inline constexpr DeviceRequest<32, u32(const OzuCounterRecord*)> kernelStartOzuCounter;
inline constexpr DeviceRequest<28, u32(const OzuIntTrigRecord*)> kernelOzuIntTrigResource;
inline constexpr DeviceRequest<29, u32(const OzuLineRecord*)> kernelOzuExtTrigResource;
inline constexpr DeviceRequest<30, u32(const OzuLineRecord*)> kernelOzuSynlinkLineResource;
inline constexpr DeviceRequest<31, u32(u32 block)> kernelOzuPinResource; // the block is an OzuPinBlock
inline constexpr DeviceRequest<63, u32(const EventRecord*)> kernelEventResource;
inline constexpr DeviceRequest<64, u32(const TriggerConnectionRecord*)> kernelExtTrigPinResource;

// ---- Pattern generator --------------------------------------------------------------------------------------------

inline constexpr DeviceRequest<69, u32(u32 lineMask, u32 block)> kernelLoadPGWaveform;
inline constexpr DeviceRequest<133, u32(u32 lineMask)> kernelSetPGIdleStateMask;
inline constexpr DeviceRequest<134, u32(u8 enable, u32 differential)> kernelEnablePatternGenerator;
inline constexpr DeviceRequest<135, u32(u32 lineMask)> kernelSetPGLineMask;
inline constexpr DeviceRequest<136, u32(u32 channel, u8 load, const PGSetupBlock*)> kernelLoadPGWaveformThirdGen;
inline constexpr DeviceRequest<137, u32(u32 channel, u8 enable)> kernelEnablePatternGeneratorThirdGen;
inline constexpr DeviceRequest<138, u32(u32 channel, u8 arm, const PGSetupBlock*)> kernelArmPGWaveformThirdGen;
inline constexpr DeviceRequest<139, u32(u32 channel, u32 lineMask)> kernelSetPGIdleStateMaskThirdGen;
inline constexpr DeviceRequest<132, u32(u32 channel)> kernelGetPGMissedLineTriggerCount;

// ---- Serial ports -------------------------------------------------------------------------------------------------

inline constexpr DeviceRequest<124, u32(u32 port, const SerialSettings*)> kernelSerialOpen; // returns the instance
inline constexpr ReleaseRequest<125, u32(u32 port, u32 instance)> kernelSerialClose;
inline constexpr DeviceRequest<126, u32(u32 port, u32 instance, const SerialSettings*, u64 readable, u64 written,
                                        u64 writable)>
    kernelSerialAttachBuffers; // the last three are handles of events
inline constexpr ReleaseRequest<127, u32(u32 port, u32 instance)> kernelSerialDetachBuffers;
// Both return the number of bytes that were transferred.
inline constexpr DeviceRequest<78, u32(u32 port, void* bytes, u32 count)> kernelSerialRead;
inline constexpr DeviceRequest<79, u32(u32 port, const void* bytes, u32 count)> kernelSerialWrite;
inline constexpr DeviceRequest<80, u32(u32 port)> kernelSerialFlush;
inline constexpr DeviceRequest<82, u32(u32 port)> kernelSerialBytesReceived;

// ---- Encoder, clocks and front ends -------------------------------------------------------------------------------

inline constexpr DeviceRequest<129, u32(EncoderBlock*)> kernelEncoderCounter;
inline constexpr DeviceRequest<23, u32(u32 block)> kernelProgramMicrolinearPLL;
inline constexpr DeviceRequest<24, u32(u32 block)> kernelProgramICS1523PLL;
inline constexpr DeviceRequest<70, u32(u32 block)> kernelWriteClockGeneratorRegisters;
inline constexpr DeviceRequest<71, u32(u32 code)> kernelSetClockPostDivider;
inline constexpr DeviceRequest<65, u32(u32 block)> kernelProgramSamsungDecoder;
inline constexpr DeviceRequest<67, u8()> kernelGetDecoderCapabilities;
inline constexpr DeviceRequest<87, u32(const ColorPathRecord*)> kernelProgramTavikFrontEnd;
inline constexpr DeviceRequest<66, u32(const ColorPathRecord*)> kernelProgramGorupFrontEnd;
inline constexpr DeviceRequest<68, u32(const CameraLinkBlock*)> kernelProgramCameraLinkFrontEnd;
inline constexpr DeviceRequest<96, u32(const AcquisitionWindowBlock*)> kernelProgramAcquisitionWindow;
inline constexpr DeviceRequest<25, u32(u32 code)> kernelSetRelupOffsetCode;
inline constexpr DeviceRequest<88, u32(u32 code)> kernelSetRelupGainCode;
inline constexpr DeviceRequest<89, u32(u32 white, u32 black)> kernelSetRelupReferenceRange;
inline constexpr DeviceRequest<143, u32(const SorvikSensorSettings*)> kernelWriteSensorSettings;
