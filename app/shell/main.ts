import { installControls } from './controls'
import './i18n/language-switch'
import './page-helpers'
import './design-server'

installControls()
