import './project-dialogs.css'
import { publish } from '../shell/page'
import {
  PROJECT_BOX_FIELDS,
  PROJECT_DIM_FIELDS,
  PROJECT_DRIVER_FIELDS,
  PROJECT_FORMAT_VERSION,
} from './project-file'
import './new-project'
import './project-commands'
import './design-export'

declare module '../shell/page' {
  interface Page {
    PROJECT_FORMAT_VERSION: number
    PROJECT_DRIVER_FIELDS: string[]
    PROJECT_BOX_FIELDS: string[]
    PROJECT_DIM_FIELDS: string[]
  }
}
publish({ PROJECT_FORMAT_VERSION, PROJECT_DRIVER_FIELDS, PROJECT_BOX_FIELDS, PROJECT_DIM_FIELDS })
