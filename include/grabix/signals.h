/* The numbers by which functions of Grabix name signals, trigger lines and what triggers do. */
#ifndef GRABIX_SIGNALS_H
#define GRABIX_SIGNALS_H

/* Types of signals. A line's number comes beside its type. */
enum {
    GRABIX_SIGNAL_NONE = -1,
    GRABIX_SIGNAL_EXTERNAL = 0,       /* external trigger line */
    GRABIX_SIGNAL_SYNLINK = 1,        /* line of the Synlink bus between boards */
    GRABIX_SIGNAL_ISO_INPUT = 2,      /* isolated input line */
    GRABIX_SIGNAL_ISO_OUTPUT = 3,     /* isolated output line */
    GRABIX_SIGNAL_STATUS = 4,         /* progress of the acquisition; its number is one of those below */
    GRABIX_SIGNAL_SCALED_ENCODER = 5, /* only as the line trigger of a line-scan camera */
    GRABIX_SIGNAL_SOFTWARE = 6        /* software trigger */
};

/* Progress of an acquisition, to wait for. */
enum {
    GRABIX_ACQUISITION_DONE = 8,
    GRABIX_FRAME_START = 9,
    GRABIX_FRAME_DONE = 10,  /* the next image has left the camera */
    GRABIX_BUFFER_DONE = 11, /* the next buffer is complete */
    GRABIX_ACQUISITION_STARTED = 15
};

/* What else can be the gate of a pulse, as a GRABIX_SIGNAL_STATUS. */
enum {
    GRABIX_AT_ONCE = 16,    /* no gate */
    GRABIX_INTERNAL_1 = 18, /* the signals of GRABIX_DRIVE_INTERNAL_1 and _2 */
    GRABIX_INTERNAL_2 = 19
};

/* Type and line in one number, for the functions that take no type. Where they wait, the progress of an acquisition
   can stand in their place. */
enum {
    GRABIX_LINE_NONE = -1,
    GRABIX_LINE_EXTERNAL_0 = 0,
    GRABIX_LINE_EXTERNAL_1 = 1,
    GRABIX_LINE_EXTERNAL_2 = 2,
    GRABIX_LINE_EXTERNAL_3 = 3,
    GRABIX_LINE_SYNLINK_0 = 4,
    GRABIX_LINE_SYNLINK_1 = 5,
    GRABIX_LINE_SYNLINK_2 = 6,
    GRABIX_LINE_SYNLINK_3 = 7,
    GRABIX_LINE_SYNLINK_4 = 12,
    GRABIX_LINE_SYNLINK_5 = 13,
    GRABIX_LINE_SYNLINK_6 = 14
};

/* Polarity of triggers, drives and gates. */
enum { GRABIX_ACTIVE_HIGH = 0, GRABIX_ACTIVE_LOW = 1 };

/* What a wait on a trigger line waits for; given as its polarity. */
enum { GRABIX_RISING_EDGE = 0, GRABIX_FALLING_EDGE = 1, GRABIX_LEVEL_HIGH = 2, GRABIX_LEVEL_LOW = 3 };

/* What a trigger does to an acquisition. */
enum {
    GRABIX_TRIGGER_OFF = 0,
    GRABIX_TRIGGER_START = 1,       /* starts the acquisition */
    GRABIX_TRIGGER_BUFFER_LIST = 2, /* starts each pass through the buffer list */
    GRABIX_TRIGGER_BUFFER = 3,      /* starts each buffer */
    GRABIX_TRIGGER_END = 4          /* ends the acquisition */
};

/* In what a trigger's delay counts. */
enum { GRABIX_DELAY_ENCODER_STEPS = 4, GRABIX_DELAY_MILLISECONDS = 5 };

/* What a board can put out on a trigger line. */
enum {
    GRABIX_DRIVE_OFF = 0,
    GRABIX_DRIVE_ACQUIRING = 1, /* on while an acquisition runs */
    GRABIX_DRIVE_NOT_ACQUIRING = 2,
    GRABIX_DRIVE_LEVEL_OFF = 4, /* a constant level */
    GRABIX_DRIVE_LEVEL_ON = 5,
    GRABIX_DRIVE_INTERNAL_1 = 6, /* signals of the board's own timing */
    GRABIX_DRIVE_INTERNAL_2 = 7,
    GRABIX_DRIVE_INTERNAL_3 = 8, /* on from GRABIX_FRAME_START to GRABIX_FRAME_DONE */
    GRABIX_DRIVE_INTERNAL_3_INVERTED = 9,
    GRABIX_DRIVE_SCALED_ENCODER = 10,
    GRABIX_DRIVE_EXTERNAL_LINE = 0xB400, /* plus the line that is passed on */
    GRABIX_DRIVE_SYNLINK_LINE = 0xBB00,
    GRABIX_DRIVE_ISO_INPUT_LINE = 0xBC00
};

/* The ticks in which a pulse's delay and width count. */
enum {
    GRABIX_TIMEBASE_BOARD_CLOCK = 1, /* second generation only */
    GRABIX_TIMEBASE_50_MHZ = 2,
    GRABIX_TIMEBASE_100_KHZ = 3, /* second generation only */
    GRABIX_TIMEBASE_SCALED_ENCODER = 4
};

/* What a pulse does when its gate becomes active. */
enum {
    GRABIX_PULSE_TRAIN = 1,    /* delay and width follow each other on and on */
    GRABIX_PULSE_SINGLE = 2,   /* one pulse */
    GRABIX_PULSE_EACH_EDGE = 3 /* one pulse, and another each time that the gate becomes active again */
};

/* Values of IMG_ATTR_PG_GATE: what starts the pattern generator. */
enum {
    GRABIX_GATE_NONE = 0,
    GRABIX_GATE_DEFAULT = 0x8C00, /* a signal of the board's own */
    GRABIX_GATE_SCALED_ENCODER = 0x8C01,
    GRABIX_GATE_EXTERNAL_LINE = 0x8D00, /* plus the line */
    GRABIX_GATE_SYNLINK_LINE = 0x8E00,
    GRABIX_GATE_ISO_INPUT_LINE = 0x8F00
};

#endif
