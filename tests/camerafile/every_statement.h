// A camera file with every statement that the writer knows, formatted as the writer formats it.
#pragma once

inline constexpr char everyStatement[] = R"file(CameraFile (6.64) {
   Type (Analog)
   Manufacturer (Cam \(x\))
   Model (Line  A-6)
   CreationDate ()
   Description (Ends in \ )
   InterfaceInfo (60x5) {
      AcquisitionWindow (1, 2, 640, 480)
      BinaryThreshold (40, 200)
      BitDepth (10)
      BitsPerComponent (10)
      NumComponents (1)
      NumPhantomComponents (0)
      Unsigned16BitImage (Yes)
      SwapRGB (No)
      CSyncSource (CHANNEL2)
      FrameTimeout (-1)
      LUT (InverseLog)
      LUTTransform (1, 0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 63)
      MaxImageSize (800, 600)
      ScanType (LineScan)
      PixelClockSource (INTERNAL_2X)
      Scaling (2)
      SlaveAcqMode (EXT_HV_SYNCH)
      OnBoardClock (40000000.500000)
      DetectPCLK (Yes)
      EnablePoCL (No)
      HSyncBlanking (Yes)
      NonContLineEnables (No)
      FastRearm (Yes)
      SwapColumns (No)
      SynchronizeEnables (Yes)
      DisableIORdy (No)
      ConfigDelay (7)
      DataFPGAControl (41)
      Enables {
         Mode (0x1F)
         HEnable (2)
         VEnable (0x0)
      }
      AnalogParams {
         BoardData {
            AcqWinHeightRef (1)
            AcqWinWidthRef (2)
            AcqWinXOffRef (3)
            AcqWinYOffRef (4)
            AnalogBandwidth (1)
            CameraType (5)
            ClampStart (6)
            ClampStop (7)
            ContinuousPG (8)
            DelayHSYNC (0)
            DelayVSYNC (1)
            DSPFilter (9)
            ProgressiveScan (10)
            BlackLevel (-0.050000)
            WhiteLevel (0.700000)
            InternalClk (12.500000)
            LockDelay (1.000000)
         }
         MicroLinear6431 {
            CSyncPolarity (11)
            BlankPolarity (12)
            ClampPolarity (13)
            ClockSelect (14)
            LinePixels (780)
            LinePixelsRef (781)
            BurstVal (15)
            CSyncRaw (16)
            RawClamp (17)
            TTLSync (18)
            Hdelay (19)
            NoiseGate (20)
            VCRmode (21)
            SLEEPmode (22)
            Threshold (23)
            VGAmode (24)
            ClockDiv4 (25)
            VideoMode (26)
            ConfigPin3 (27)
            BlankWidth (28)
            FreeRunGenLock (29)
         }
         PLLData {
            Coast (Yes)
            LockSpeed (23)
            LockDetectTime (30)
            VCODivider (8)
            DPAOffset (31)
            LinePixels (780)
            LinePixelsRef (781)
         }
      }
      Interlaced (Yes) {
         Current (Yes)
         FirstInSpace (Odd)
         FirstInTime (Next)
         Mode (Frame)
         Simultaneous (2, 0)
      }
      Serial {
         Baud (56000)
         SerialDisabled (No)
         Databits (7)
         Parity (E)
         DTR (High)
         RTS (Low)
         Stopbits (2)
         TermChars (\r\n)
      }
      SignalLevels {
         PixelClock (RS422, Low)
         EnableA (TTL, High)
         EnableB (TTL, Low)
         EnableC (RS422, High)
         EnableD (RS422, Low)
         CSyncIn (TTL, High)
         HSyncIn (TTL, Low)
         VSyncIn (TTL, High)
         CSyncOut (RS422, TriState)
         PGOutput (TTL, TriState)
         MasterClock (RS422)
         DataLines (TTL)
         Trigger0 (RS422)
         Trigger1 (TTL)
         Trigger2 (TTL)
         Trigger3 (RS422)
      }
      ControlLinesSource {
         UseDefaultSource (No)
         CCSourceLine0 (None, 0)
         CCSourceLine1 (IsoIn, 1)
         CCSourceLine2 (IsoOut, 2)
         CCSourceLine3 (Software, 3)
      }
      Bayer {
         Pattern (BG)
         RedGain (1.500000)
         GreenGain (1.000000)
         BlueGain (2.000000)
      }
      TestImageType (2DRamp)
      TestImageFrameBlanking (32)
      TestImageLineBlanking (33)
      NumCameraTaps (34)
      NumCameraXZones (35)
      NumCameraTapsPerXZone (36)
      NumCameraYZones (37)
      NumCameraTapsPerYZone (38)
      BitMapping (PoCLLite)
      TimeSlots (39)
      InterleaveYZones (Yes)
      XZonePixelExtractor (Right)
      YZonePixelExtractor (ColumnEnds)
      NeedYChip (Yes)
      NeedZChip (No)
      LVALHighTrue (Yes)
      FVALHighTrue (No)
      DVALHighTrue (Yes)
      DVALMode (40)
      AcquisitionBitstream (Class07.dat)
      AcquisitionBitstreamCompressed (Yes)
      LightingData {
         Mode (Strobed)
         OutputCurrent (100.000000)
         DesiredOutputCurrent (200.000000)
         ExternalLightingTTL (Rising)
         ExternalLighting24V (Falling)
         LightingRampUpDelay (0.250000)
         LightHead (Other)
         CurrentLimitContinuous (300.000000)
         CurrentLimitStrobed (400.000000)
         MaxStrobeDutyCycle (45.000000)
         MaxStrobeDuration (30.000000)
      }
      AcquisitionTriggers {
         Trigger (External, 0, High, StartOfAcquisition, 2.500000, Milliseconds)
         Trigger (IsoIn, 1, Low, BufferList, 3000000000, ScaledEncoder)
         Trigger (Software, 0, High, Buffer, 0.000000, Milliseconds)
         Trigger (Synlink, 6, Low, EndOfAcquisition, 0.000000, Milliseconds)
      }
      Tap (2) {
         Position (Normal)
         Start (Left, Top)
      }
      Tap (0) {
         Position (Normal)
         Start (Right, Bottom)
      }
   }
   InterfaceInfo (61x2) {
      Interlaced (No)
      SensorData {
         FrameRate (60.000000)
         FixedFrameRateMode (No)
         ScanMode (QuarterPartial)
         BinningMode (1x2)
         ExposureTime (0.034000)
         Gain (4000000000)
      }
      Tap (3) {
         Position (QuadSplitAdjacent)
         Start (Left, Bottom)
      }
      Tap (1) {
         Position (OctHorizontal8)
         Start (Right, Top)
      }
   }
   Pattern {
      Action (PG) {
         Line (0) {
            Start (High)
            Idle (TriState)
            (Exposure) * 2 - 4294967295 / (Gain), 10
         }
         Line (7) {
            Start (Low)
         }
         Clock (0x48)
         PulseMode (0x0A)
         RepeatSource (Fixed, 1000)
         CaptureFollowsPG (Yes)
      }
   }
   Pattern {
      Action (PG) {
         CaptureFollowsPG (No)
      }
   }
   CameraReset {
      Action (Clock) {
         Frequency (40000000.000000)
      }
      Action (Interface, 60x5) {
      }
      Action (Serial) {
         Command (RESET\r)
         Response (OK\x20)
         Timeout (-1)
         Delay (5)
         Checksum (1)
      }
   }
   Attribute (Mode) {
      Value (List) {
         Name (Free) {
         }
         Name (Timed) {
            Action (Interface, 6022) {
               BitDepth (8)
            }
            Attribute (Exposure) {
               Value (Integer) {
                  Min (-5)
                  Max (1000)
                  Increment (5)
                  Display {
                     Offset (-2.000000)
                     Multiplier (3.5e-08)
                     Precision (9)
                     Units (s)
                  }
                  Default (10)
                  Current (-5)
                  Action (Clock) {
                     FloatValueFrequency
                  }
               }
            }
         }
         Action (Serial) {
            Command (MODE\r)
         }
         Default (Free)
         Current (Timed)
      }
   }
   Attribute (Gain) {
      Value (Integer) {
         Min (0)
         Max (10)
         Increment (0)
         Display {
            Multiplier (0.500000)
            Offset (0.000000)
            Precision (1)
            Units ()
         }
         Default (1)
         Current (2)
         Action (Clock) {
            ValueFrequency
         }
      }
   }
}
)file";
