// What the shell sets up while the server works on the first simulation.
import { initFloatChartDrag } from '../dialogs/floating-chart'
import { onContentReady } from '../start-up'
import { applyFontSizeOnLoad, applyThemeButtonLabel } from '../theme'
import { checkForAppUpdate } from './update-check'

onContentReady(initFloatChartDrag)
onContentReady(() => setTimeout(checkForAppUpdate, 3000))
onContentReady(applyThemeButtonLabel)
onContentReady(applyFontSizeOnLoad)
