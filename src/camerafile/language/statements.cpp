#include "camerafile/language/statements.h"

#include <algorithm>

#include "camerafile/language/forms.h"

namespace camerafile {

using namespace forms;

namespace {

template <class T, u32... ids>
bool has(const InterfaceInfo& section)
{
    return (section.findValue<T>(ids) && ...);
}

constexpr Statement blockOf(std::string_view keyword, const Block& statements)
{
    return {.keyword = keyword, .form = block, .block = &statements};
}

// clang-format off

constexpr Statement enablesRows[] = {
    {"Mode",    hexInteger,  IMG_ATTR_WRITE_ENABLE_MODE},
    {"HEnable", integerFlag, IMG_ATTR_LVAL_ON_ENABLEA_INTERNAL},
    {"VEnable", hexInteger,  IMG_ATTR_FVAL_ENABLE_INTERNAL},
};
constexpr Block enables{enablesRows, {}, has<u32, IMG_ATTR_WRITE_ENABLE_MODE>};

constexpr Statement boardDataRows[] = {
    {"AcqWinHeightRef", integer,     IMG_ATTR_ACQWINDOW_HEIGHT_REF},
    {"AcqWinWidthRef",  integer,     IMG_ATTR_ACQWINDOW_WIDTH_REF},
    {"AcqWinXOffRef",   integer,     IMG_ATTR_ACQWINDOW_LEFT_REF},
    {"AcqWinYOffRef",   integer,     IMG_ATTR_ACQWINDOW_TOP_REF},
    {"AnalogBandwidth", nonZeroFlag, IMG_ATTR_DISABLE_ANALOG_LPF},
    {"CameraType",      integer,     IMG_ATTR_CAMERATYPE},
    {"ClampStart",      integer,     IMG_ATTR_CLAMP_START},
    {"ClampStop",       integer,     IMG_ATTR_CLAMP_STOP},
    {"ContinuousPG",    integerFlag, IMG_ATTR_CONTINUOUS_PG},
    {"DelayHSYNC",      nonZeroFlag, IMG_ATTR_DELAYED_HSYNC},
    {"DelayVSYNC",      nonZeroFlag, IMG_ATTR_DELAYED_VSYNC},
    {"DSPFilter",       integer,     IMG_ATTR_CHROMA_FILTER},
    {"ProgressiveScan", integerFlag, IMG_ATTR_VMASK},
    {"BlackLevel",      number,      IMG_ATTR_BLACK_REF_VOLT},
    {"WhiteLevel",      number,      IMG_ATTR_WHITE_REF_VOLT},
    {"InternalClk",     number,      IMG_ATTR_MASTER_CLOCK},
    {"LockDelay",       number,      IMG_ATTR_PLL_LOCK_DELAY},
    {"ClampStartRef",   ignoredInteger},
    {"ClampStopRef",    ignoredInteger},
    {"SyncInChoose",    ignoredInteger},
};
constexpr Block boardData{boardDataRows, {.end = openBrace}};

constexpr Statement microlinearRows[] = {
    {"CSyncPolarity",  integerFlag, IMG_ATTR_CSYNC_HIGH_TRUE},
    {"BlankPolarity",  integerFlag, IMG_ATTR_HVSYNC_HIGH_TRUE},
    {"ClampPolarity",  integerFlag, IMG_ATTR_CLAMP_HIGH_TRUE},
    {"ClockSelect",    integerFlag, IMG_ATTR_FAST_6431_CLK},
    {"LinePixels",     integer,     IMG_ATTR_SAMPLES_PER_LINE},
    {"LinePixelsRef",  integer,     IMG_ATTR_SAMPLES_PER_LINE_REF},
    {"BurstVal",       integerFlag, IMG_ATTR_BURST_GATE_ENABLED},
    {"CSyncRaw",       integerFlag, IMG_ATTR_RAW_CSYNC},
    {"RawClamp",       integerFlag, IMG_ATTR_RAW_CLAMP},
    {"TTLSync",        integerFlag, IMG_ATTR_EXTERNAL_SYNCS},
    {"Hdelay",         integer,     IMG_ATTR_HDELAY_ZERO_BASED},
    {"NoiseGate",      integerFlag, IMG_ATTR_NOISE_GATE},
    {"VCRmode",        integerFlag, IMG_ATTR_VCR_MODE},
    {"SLEEPmode",      integerFlag, IMG_ATTR_6431_POWERED_DOWN},
    {"Threshold",      integer,     IMG_ATTR_LOCK_SPEED},
    {"VGAmode",        integerFlag, IMG_ATTR_VGA_MODE},
    {"ClockDiv4",      integerFlag, IMG_ATTR_6431_DIVIDE_BY_4},
    {"VideoMode",      integer,     IMG_ATTR_6431_FREQ_STD},
    {"ConfigPin3",     integerFlag, IMG_ATTR_6431_PIN3_OSC},
    {"BlankWidth",     integerFlag, IMG_ATTR_WIDE_VSYNC_BLANK},
    {"FreeRunGenLock", integerFlag, IMG_ATTR_FREERUN_GENLOCK},
};
constexpr Block microlinear{microlinearRows,
    {.unknownWord = "\"%s\" is not a valid Microlinear parameter", .end = openBrace},
    has<Bool32, IMG_ATTR_FAST_6431_CLK>};

constexpr Statement pllDataRows[] = {
    {"Coast",          flag,       IMG_ATTR_PLL_COAST, &yesNo},
    {"LockSpeed",      integer,    IMG_ATTR_LOCK_SPEED},
    {"LockDetectTime", integer,    IMG_ATTR_LOCK_DETECT_TIME},
    {"VCODivider",     vcoDivider, IMG_ATTR_PLL_VCO_DIVIDER},
    {"DPAOffset",      integer,    IMG_ATTR_DPA_OFFSET},
    {"LinePixels",     integer,    IMG_ATTR_SAMPLES_PER_LINE},
    {"LinePixelsRef",  integer,    IMG_ATTR_SAMPLES_PER_LINE_REF},
};
constexpr Block pllData{pllDataRows,
    {.unknownWord = "\"%s\" is not a valid PLL parameter", .end = openBrace}, has<Bool32, IMG_ATTR_PLL_COAST>};

constexpr Statement analogParamsRows[] = {
    blockOf("BoardData", boardData),
    blockOf("MicroLinear6431", microlinear),
    blockOf("PLLData", pllData),
    {"Tamber", skippedBlock},
};
constexpr Block analogParams{analogParamsRows, {}, has<u32, IMG_ATTR_CLAMP_START, IMG_ATTR_CLAMP_STOP>};

constexpr Statement fieldsRows[] = {
    {"Current",      interlacedCurrent, IMG_ATTR_INTERLACED},
    {"FirstInSpace", word,          IMG_ATTR_START_FIELD,          &evenOrOdd},
    {"FirstInTime",  word,          IMG_ATTR_ACQUIRE_FIELD,        &fieldOrders},
    {"Mode",         word,          IMG_ATTR_FRAME_FIELD_INTERNAL, &frameOrField},
    {"Simultaneous", simultaneous},
    {"Sequential",   sequential},
};
constexpr Block fields{fieldsRows, {.unknownWord = "\"%s\" is not a valid interlaced command keyword",
    .first = {"Premature end of file.  Expected an interface command", "Expected an interface command"},
    .countsEntries = false}};

constexpr Statement serialRows[] = {
    {"Baud",           baud,       IMG_ATTR_UART_BAUD},
    {"SerialDisabled", flag,       IMG_ATTR_SERIAL_DISABLED,      &yesNo},
    {"Databits",       dataBits,   IMG_ATTR_UART_DATA_BITS},
    {"Parity",         word,       IMG_ATTR_UART_PARITY,          &parityLetters},
    {"DTR",            flag,       IMG_ATTR_UART_DTR_STATIC_HIGH, &polarities},
    {"RTS",            flag,       IMG_ATTR_UART_RTS_STATIC_HIGH, &polarities},
    {"Stopbits",       stopBits,   IMG_ATTR_UART_STOP_BITS},
    {"TermChars",      serialText, IMG_ATTR_SERIAL_TERM_STRING},
};
constexpr Block serial{serialRows, {}, has<u32, IMG_ATTR_UART_BAUD>};

constexpr Statement signalLevelsRows[] = {
    {"PixelClock",  signal,             IMG_ATTR_PCLK_DIFFERENTIAL,       {}, IMG_ATTR_HIGH_TRUE_PCLK},
    {"EnableA",     signal,             IMG_ATTR_ENABLE_AB_DIFFERENTIAL,  {}, IMG_ATTR_HIGH_TRUE_ENABLEA},
    {"EnableB",     signalOfSharedKind, IMG_ATTR_ENABLE_AB_DIFFERENTIAL,  {}, IMG_ATTR_HIGH_TRUE_ENABLEB},
    {"EnableC",     signal,             IMG_ATTR_ENABLE_CD_DIFFERENTIAL,  {}, IMG_ATTR_HIGH_TRUE_ENABLEC},
    {"EnableD",     signalOfSharedKind, IMG_ATTR_ENABLE_CD_DIFFERENTIAL,  {}, IMG_ATTR_HIGH_TRUE_ENABLED},
    {"CSyncIn",     signal,             IMG_ATTR_SYNCS_DIFFERENTIAL,      {}, IMG_ATTR_HIGH_TRUE_ENABLEC},
    {"HSyncIn",     signalOfSharedKind, IMG_ATTR_SYNCS_DIFFERENTIAL,      {}, IMG_ATTR_HIGH_TRUE_ENABLEB},
    {"VSyncIn",     signalOfSharedKind, IMG_ATTR_SYNCS_DIFFERENTIAL,      {}, IMG_ATTR_HIGH_TRUE_ENABLEA},
    {"CSyncOut",    csyncOut,           IMG_ATTR_SYNC_OUT_DIFFERENTIAL},
    {"PGOutput",    pgOutput,           IMG_ATTR_CTRL_LINES_DIFFERENTIAL},
    {"MasterClock", flag,               IMG_ATTR_MCLK_DIFFERENTIAL,       &lineKinds},
    {"DataLines",   flag,               IMG_ATTR_DATA_DIFFERENTIAL,       &lineKinds},
    {"Trigger0",    flag,               IMG_ATTR_TRIGGER0_DIFFERENTIAL,   &lineKinds},
    {"Trigger1",    flag,               IMG_ATTR_TRIGGER1_DIFFERENTIAL,   &lineKinds},
    {"Trigger2",    flag,               IMG_ATTR_TRIGGER2_DIFFERENTIAL,   &lineKinds},
    {"Trigger3",    flag,               IMG_ATTR_TRIGGER3_DIFFERENTIAL,   &lineKinds},
};
constexpr Block signalLevels{signalLevelsRows};

constexpr Statement controlLineSourcesRows[] = {
    {"UseDefaultSource", flag, IMG_ATTR_USE_CC_LINES_DEFAULT_SOURCE, &yesNo},
    {"CCSourceLine0", controlLineSource, IMG_ATTR_CAMERA_CTRL_0_SOURCE_TYPE, {},
     IMG_ATTR_CAMERA_CTRL_0_SOURCE_IDENTIFIER},
    {"CCSourceLine1", controlLineSource, IMG_ATTR_CAMERA_CTRL_1_SOURCE_TYPE, {},
     IMG_ATTR_CAMERA_CTRL_1_SOURCE_IDENTIFIER},
    {"CCSourceLine2", controlLineSource, IMG_ATTR_CAMERA_CTRL_2_SOURCE_TYPE, {},
     IMG_ATTR_CAMERA_CTRL_2_SOURCE_IDENTIFIER},
    {"CCSourceLine3", controlLineSource, IMG_ATTR_CAMERA_CTRL_3_SOURCE_TYPE, {},
     IMG_ATTR_CAMERA_CTRL_3_SOURCE_IDENTIFIER},
};
constexpr Block controlLineSources{controlLineSourcesRows, {}, has<Bool32, IMG_ATTR_USE_CC_LINES_DEFAULT_SOURCE>};

constexpr Statement bayerRows[] = {
    {"Pattern",   word,   IMG_ATTR_BAYER_PATTERN, &bayerPatterns},
    {"RedGain",   number, IMG_ATTR_BAYER_RED_GAIN},
    {"GreenGain", number, IMG_ATTR_BAYER_GREEN_GAIN},
    {"BlueGain",  number, IMG_ATTR_BAYER_BLUE_GAIN},
};
constexpr Block bayer{bayerRows, {}, has<u32, IMG_ATTR_BAYER_PATTERN>};

constexpr Statement sensorDataRows[] = {
    {"FrameRate",          number,          IMG_ATTR_FRAME_RATE_INTERNAL},
    {"FixedFrameRateMode", flag,            IMG_ATTR_FIXED_FRAME_RATE_MODE,        &yesNo},
    {"ScanMode",           word,            IMG_ATTR_SENSOR_PARTIAL_SCAN_INTERNAL, &scanModes},
    {"BinningMode",        word,            IMG_ATTR_SENSOR_BINNING_INTERNAL,      &binningModes},
    {"ExposureTime",       number,          IMG_ATTR_SENSOR_EXPOSURE},
    {"Gain",               unsignedInteger, IMG_ATTR_SENSOR_GAIN},
};
constexpr Block sensorData{sensorDataRows, {"\"%s\" is not a valid SensorData parameter"}};

constexpr Statement lightingDataRows[] = {
    {"Mode",                   word,      IMG_ATTR_LIGHTING_MODE,              &lightingModes},
    {"OutputCurrent",          number,    IMG_ATTR_LIGHTING_CURRENT},
    {"DesiredOutputCurrent",   number,    IMG_ATTR_LIGHTING_DESIRED_CURRENT},
    {"ExternalLightingTTL",    word,      IMG_ATTR_LIGHTING_EXT_STROBE_5V_TTL, &externalLightingModes},
    {"ExternalLighting24V",    word,      IMG_ATTR_LIGHTING_EXT_STROBE_24V,    &externalLightingModes},
    {"LightingRampUpDelay",    number,    IMG_ATTR_LIGHTING_RAMPUP_DELAY},
    {"LightHead",              lightHead, IMG_ATTR_LIGHTING_HEAD},
    {"CurrentLimitContinuous", number,    IMG_ATTR_LIGHTING_CURRENT_LIMIT_CONTINUOUS},
    {"CurrentLimitStrobed",    number,    IMG_ATTR_LIGHTING_CURRENT_LIMIT_STROBED},
    {"MaxStrobeDutyCycle",     number,    IMG_ATTR_LIGHTING_MAX_STROBE_DUTY_CYCLE},
    {"MaxStrobeDuration",      number,    IMG_ATTR_LIGHTING_MAX_STROBE_DURATION},
};
constexpr Block lightingData{lightingDataRows,
    {"\"%s\" is not a valid LightingData parameter"}, has<u32, IMG_ATTR_LIGHTING_MODE>};

constexpr Statement acquisitionTriggersRows[] = {
    {"Trigger", trigger},
};
constexpr Block acquisitionTriggers{acquisitionTriggersRows, {"\"%s\" is not a valid AcquisitionTriggers parameter"}};

constexpr Statement sectionRows[] = {
    {"AcquisitionWindow",      window,            IMG_ATTR_ACQWINDOW_RECT},
    {"BinaryThreshold",        binaryThreshold},
    {"BitDepth",               integer,           IMG_ATTR_BITSPERPIXEL},
    {"BitsPerComponent",       integer,           IMG_ATTR_BITS_PER_COMPONENT},
    {"NumComponents",          integer,           IMG_ATTR_NUM_COMPONENTS},
    {"NumPhantomComponents",   integer,           IMG_ATTR_PHANTOM_COMPONENTS},
    {"Unsigned16BitImage",     flag,              IMG_ATTR_UNSIGNED_16BIT_IMAGE,       &yesNo},
    {"SwapRGB",                flag,              IMG_ATTR_SWAP_RGB,                   &yesNo},
    {"CSyncSource",            csyncSource,       IMG_ATTR_LOCK_SELECT,                &csyncSources},
    {"FrameTimeout",           integer,           IMG_ATTR_FRAMEWAIT_MSEC},
    {"LUT",                    word,              IMG_ATTR_LUT,                        &lutTypes},
    {"LUTTransform",           lutTransform,      IMG_ATTR_DATALINES},
    {"MaxImageSize",           maxImageSize,      IMG_ATTR_MAX_IMAGE_PRE_ASPECT_RATIO},
    {"ScanType",               flag,              IMG_ATTR_LINESCAN,                   &scanTypes},
    {"PixelClockSource",       word,              IMG_ATTR_PCLK_SOURCE,                &pixelClockSources},
    {"Scaling",                scaling,           IMG_ATTR_HSCALE},
    {"SlaveAcqMode",           slaveAcqMode,      IMG_ATTR_LOCK_SELECT,                &slaveAcqModes},
    {"OnBoardClock",           number,            IMG_ATTR_UNUSED_CRYSTAL_FREQ},
    {"DetectPCLK",             flag,              IMG_ATTR_PCLK_DETECT,                &yesNo},
    {"EnablePoCL",             flag,              IMG_ATTR_POCL_ENABLE_INTERNAL,       &yesNo},
    {"HSyncBlanking",          flag,              IMG_ATTR_SYNC_ENABLES,               &yesNo},
    {"NonContLineEnables",     flag,              IMG_ATTR_NONCONT_LINE_ENABLES,       &yesNo},
    {"FastRearm",              flag,              IMG_ATTR_FAST_REARM,                 &yesNo},
    {"SwapColumns",            flag,              IMG_ATTR_SWAP_COLUMNS,               &yesNo},
    {"SynchronizeEnables",     flag,              IMG_ATTR_SYNCHRONIZE_ENABLES,        &yesNo},
    {"DisableIORdy",           flag,              IMG_ATTR_DISABLE_IORDY,              &yesNo},
    {"ConfigDelay",            integer,           IMG_ATTR_CONFIG_DELAY},
    {"DataFPGAControl",        dataFpgaControl,   IMG_ATTR_CL_DATA_CONFIGURATION},
    blockOf("Enables", enables),
    blockOf("AnalogParams", analogParams),
    {.keyword = "Interlaced", .form = interlaced, .id = IMG_ATTR_INTERLACED_CAPABLE, .block = &fields},
    blockOf("Serial", serial),
    blockOf("SignalLevels", signalLevels),
    blockOf("ControlLinesSource", controlLineSources),
    blockOf("Bayer", bayer),
    {"TestImageType",          word,              IMG_ATTR_TEST_IMAGE_TYPE,            &testImageTypes},
    {"TestImageFrameBlanking", integer,           IMG_ATTR_TEST_IMAGE_FRAME_BLANKING},
    {"TestImageLineBlanking",  integer,           IMG_ATTR_TEST_IMAGE_LINE_BLANKING},
    {"NumCameraTaps",          integer,           IMG_ATTR_NUM_CAMERA_TAPS},
    {"NumCameraXZones",        integer,           IMG_ATTR_NUM_CAMERA_X_ZONES},
    {"NumCameraTapsPerXZone",  integer,           IMG_ATTR_NUM_CAMERA_TAPS_PER_X_ZONE},
    {"NumCameraYZones",        integer,           IMG_ATTR_NUM_CAMERA_Y_ZONES},
    {"NumCameraTapsPerYZone",  integer,           IMG_ATTR_NUM_CAMERA_TAPS_PER_Y_ZONE},
    {"BitMapping",             word,              IMG_ATTR_BIT_MAPPING,                &bitMappings},
    {"TimeSlots",              integer,           IMG_ATTR_NUM_TIME_SLOTS},
    {"InterleaveYZones",       flag,              IMG_ATTR_INTERLEAVE_Y_ZONES,         &yesNo},
    {"XZonePixelExtractor",    word,              IMG_ATTR_X_ZONE_PIXEL_EXTRACTOR,     &xZonePixelExtractors},
    {"YZonePixelExtractor",    word,              IMG_ATTR_Y_ZONE_PIXEL_EXTRACTOR,     &yZonePixelExtractors},
    {"NeedYChip",              flag,              IMG_ATTR_NEED_Y_CHIP,                &yesNo},
    {"NeedZChip",              flag,              IMG_ATTR_NEED_Z_CHIP,                &yesNo},
    {"LVALHighTrue",           flag,              IMG_ATTR_HIGH_TRUE_LVAL,             &yesNo},
    {"FVALHighTrue",           flag,              IMG_ATTR_HIGH_TRUE_FVAL,             &yesNo},
    {"DVALHighTrue",           flag,              IMG_ATTR_CL_DVAL_HIGH_TRUE,          &yesNo},
    {"DVALMode",               integer,           IMG_ATTR_DVAL_MODE},
    {"AcquisitionBitstream",   text,              IMG_ATTR_ACQUISITION_BITSTREAM},
    {"AcquisitionBitstreamCompressed", bitstreamCompressed, IMG_ATTR_ACQUISITION_BITSTREAM_COMPRESSED},
    blockOf("SensorData", sensorData),
    blockOf("LightingData", lightingData),
    blockOf("AcquisitionTriggers", acquisitionTriggers),
    {"Tap",                    tap},
    {"TenTapBitMapping",       readOnlyWord,         IMG_ATTR_BIT_MAPPING,                &tenTapBitMappings},
    {"QuadratureEncoder",      quadratureEncoder},
};

} // namespace

constexpr Block sectionStatements{sectionRows, {"\"%s\" is not a valid interface info keyword"}};

// clang-format on

void readBlock(SectionInput& input, const Block& block, const BlockSyntax& syntax)
{
    input.in.block(syntax, [&] {
        const Token& next = input.in.peek();
        const auto row = std::ranges::find_if(block.statements, [&](const auto& row) { return next.is(row.keyword); });
        if (row == block.statements.end()) return false;
        input.in.take();
        row->form.read(input, *row);
        return true;
    });
}

void writeStatements(const SectionOutput& output, const Block& block)
{
    for (const Statement& row : block.statements)
        if (row.form.write) row.form.write(output, row);
}

} // namespace camerafile
