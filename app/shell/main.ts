import { installControls } from './controls'
import './page-helpers'
import './design-server'

installControls()
